namespace KXSDK;

/// <summary>An advert with a place of its own.</summary>
public class KXCustomAdParam : KXAdParam
{
    public int AdIntervals { get; set; } = 30;
    public int Left { get; set; }
    public int Top { get; set; }
    public int Width { get; set; }
}
