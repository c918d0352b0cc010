using Engine.Scene;

namespace SceneOrnament;

/// <summary>A named resource id for authoring tools.</summary>
public sealed class OrnamentResData : DataObject
{
    public string name = "";
    public int id;
}
