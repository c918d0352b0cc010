using Engine.Application;

namespace Engine.Scene;

/// <summary>The names of the 32 layers.</summary>
public static class Layers
{
    /// <summary>The layer of a name; -1 for an unknown one.</summary>
    public static int Number(string name) => Array.IndexOf(Module<LayerTable>.Current.Names, name);

    /// <summary>The name of a layer; empty for an unused one.</summary>
    public static string Name(int layer)
    {
        string[] names = Module<LayerTable>.Current.Names;
        return (uint)layer < (uint)names.Length ? names[layer] : "";
    }
}
