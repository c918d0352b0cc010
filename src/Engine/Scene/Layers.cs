using Engine.Application;

namespace Engine.Scene;

/// <summary>Maps between the names and indices of the 32 layers.</summary>
public static class Layers
{
    /// <summary>Returns a layer's index, or -1 if the name is unknown.</summary>
    public static int Number(string name) => Array.IndexOf(Module<LayerTable>.Current.Names, name);

    /// <summary>Returns a layer's name, or an empty string if the layer is unused.</summary>
    public static string Name(int layer)
    {
        string[] names = Module<LayerTable>.Current.Names;
        return (uint)layer < (uint)names.Length ? names[layer] : "";
    }
}
