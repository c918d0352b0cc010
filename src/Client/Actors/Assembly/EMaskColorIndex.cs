namespace QUON.Resource;

/// <summary>The channels of a part's color mask.</summary>
public enum EMaskColorIndex
{
    MaskColorR = 0,
    MaskColorG = 1,
    MaskColorB = 2,
    MaskColorCount = 3,
}
