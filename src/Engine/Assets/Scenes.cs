using Engine.Application;

namespace Engine.Assets;

/// <summary>The scene that stands, and the way to the next one.</summary>
public static class Scenes
{
    /// <summary>Another scene stands.</summary>
    public static event Action<string> Changed
    {
        add => Module<SceneSwitch>.Current.Changed += value;
        remove => Module<SceneSwitch>.Current.Changed -= value;
    }

    /// <summary>The name of the scene that stands.</summary>
    public static string Current => Module<SceneSwitch>.Current.Name;

    /// <summary>Replaces all objects that are not kept by those of another scene, at the start of a later frame.</summary>
    public static Loading<string> Load(string name)
    {
        ArgumentNullException.ThrowIfNull(name);
        return Module<SceneSwitch>.Current.Load(name);
    }
}
