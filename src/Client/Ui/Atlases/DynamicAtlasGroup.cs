namespace QUON.Common;

/// <summary>The width and height of an atlas's pages.</summary>
public enum DynamicAtlasGroup
{
    Size_256 = 256,
    Size_512 = 512,
    Size_1024 = 1024,
    Size_2048 = 2048,
}
