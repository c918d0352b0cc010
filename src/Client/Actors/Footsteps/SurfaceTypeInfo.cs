using Engine.Scene;

namespace Footsteps;

[Stored]
public class SurfaceTypeInfo(string tag, SurfaceType surfaceType, string audio = "")
{
    public string tag = tag;
    public SurfaceType surfaceType = surfaceType;

    /// <summary>The name of the surface's sound.</summary>
    public string audio = audio;

    /// <summary>For loading from content.</summary>
    public SurfaceTypeInfo() : this("", SurfaceType.None) { }
}
