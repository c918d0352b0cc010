using Engine.Application;

namespace Engine.Assets;

/// <summary>Loads scenes and reports the current one. Main thread only.</summary>
public static class Scenes
{
    /// <summary>Raised on the main thread with the new scene's name, after its objects have been activated.</summary>
    public static event Action<string> Changed
    {
        add => Module<SceneSwitch>.Current.Changed += value;
        remove => Module<SceneSwitch>.Current.Changed -= value;
    }

    /// <summary>The name of the current scene.</summary>
    public static string Current => Module<SceneSwitch>.Current.Name;

    /// <summary>Loads a scene from an open bundle or the built-in assets, and switches to it at the start of a later frame.</summary>
    /// <remarks>The switch destroys all objects not kept across scenes. A missing or broken scene sets <see cref="Loading{T}.Error"/>.</remarks>
    public static Loading<string> Load(string name)
    {
        ArgumentNullException.ThrowIfNull(name);
        return Module<SceneSwitch>.Current.Load(name);
    }
}
