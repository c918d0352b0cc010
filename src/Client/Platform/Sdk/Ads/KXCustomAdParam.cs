namespace KXSDK;

/// <summary>Parameters of a custom-positioned ad.</summary>
public class KXCustomAdParam : KXAdParam
{
    public int AdIntervals { get; set; } = 30;
    public int Left { get; set; }
    public int Top { get; set; }
    public int Width { get; set; }
}
