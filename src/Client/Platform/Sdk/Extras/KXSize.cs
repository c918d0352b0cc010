using KXSDK.Common;

namespace KXSDK;

/// <summary>The size of the screen.</summary>
public class KXSize : KVObject
{
    public int Width { get; set; }
    public int Height { get; set; }
}
