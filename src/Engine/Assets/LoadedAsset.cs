using Engine.Scene;

namespace Engine.Assets;

/// <summary>What became of a file: an asset and its parts. Without an asset the file was broken.</summary>
internal sealed class LoadedAsset
{
    private List<(string Name, EngineObject Part)>? parts;

    public EngineObject? Asset { get; set; }

    /// <summary>It was there and is destroyed.</summary>
    public bool IsGone => Asset is { IsPendingDestroy: true };

    public void AddPart(string name, EngineObject part) => (parts ??= []).Add((name, part));

    /// <summary>The asset or one of its parts, as the type that is asked for.</summary>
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

    public string? NameOfPart(EngineObject asset) => parts?.Find(part => ReferenceEquals(part.Part, asset)).Name;

    public void Destroy()
    {
        EngineObject.DestroyNow(Asset);
        foreach (var (_, part) in parts ?? [])
            EngineObject.DestroyNow(part);
    }

    /// <summary>A template stands for its components too.</summary>
    private static EngineObject? Fit(EngineObject? value, Type type)
    {
        if (value is null or { IsPendingDestroy: true })
            return null;
        if (type.IsInstanceOfType(value))
            return value;
        return value is SceneObject template && typeof(Component).IsAssignableFrom(type) ? template.Get(type) : null;
    }
}
