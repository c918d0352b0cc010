using Engine.Scene;

namespace Engine.Assets;

/// <summary>The result of loading a file: the main asset and its sub-assets. <see cref="Asset"/> is null if the file was broken.</summary>
internal sealed class LoadedAsset
{
    private List<(string Name, EngineObject Part)>? parts;

    public EngineObject? Asset { get; set; }

    /// <summary>True if the asset was loaded and has since been destroyed.</summary>
    public bool IsGone => Asset is { IsPendingDestroy: true };

    public void AddPart(string name, EngineObject part) => (parts ??= []).Add((name, part));

    /// <summary>Returns the main asset, or the sub-asset named <paramref name="part"/>, if it matches the type; otherwise null.</summary>
    public EngineObject? As(Type type, string? part)
    {
        if (part == null)
            return Fit(Asset, type);
        foreach (var (name, value) in parts ?? [])
        {
            if (name == part && Fit(value, type) is { } found)
                return found;
        }

        return null;
    }

    public void Destroy()
    {
        EngineObject.DestroyNow(Asset);
        foreach (var (_, part) in parts ?? [])
            EngineObject.DestroyNow(part);
    }

    /// <summary>Returns the value if it is alive and of the type. For a component type, a template yields its component.</summary>
    private static EngineObject? Fit(EngineObject? value, Type type)
    {
        if (value is null or { IsPendingDestroy: true })
            return null;
        if (type.IsInstanceOfType(value))
            return value;
        return value is SceneObject template && typeof(Component).IsAssignableFrom(type) ? template.Get(type) : null;
    }
}
