namespace Engine.Scene;

/// <summary>The layer names from the host's settings, or the default ones.</summary>
internal sealed class LayerTable
{
    private static readonly string[] defaultNames =
        ["Default", "UI", "UIHide", "Entity", "Terrain", "Object", "Skybox", "Avatar", "Building", "Cinema", "SkinInstance", "Occluder"];

    public LayerTable(string[]? names)
    {
        Names = names ?? defaultNames;
        if (Names.Length > 32)
            throw new ArgumentException("At most 32 layers are supported.", nameof(names));
    }

    public string[] Names { get; }
}
