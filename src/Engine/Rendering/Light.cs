using Engine.Application;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>A light; a directional one shines along its +z everywhere.</summary>
public sealed class Light : Component
{
    /// <summary>How it shines.</summary>
    public LightKind Kind { get; set; }
    /// <summary>Its colour.</summary>
    public Color Color { get; set; } = Color.White;
    /// <summary>Its brightness.</summary>
    public float Intensity { get; set; } = 1;
    /// <summary>How far it reaches, if it is not directional.</summary>
    public float Range { get; set; } = 10;
    /// <summary>How dark its shadows are, 0 to 1.</summary>
    public float ShadowStrength { get; set; } = 1;
    /// <summary>Whether it throws shadows.</summary>
    public ShadowKind Shadows { get; set; }

    /// <summary>All active directional lights, by creation, into a list, which is emptied first.</summary>
    public static void GetDirectional(List<Light> into)
    {
        ArgumentNullException.ThrowIfNull(into);
        into.Clear();
        CreationList<Light> lights = Module<RenderLists>.Current.Lights;
        for (int i = 0; i < lights.Count; i++)
        {
            if (lights[i] is { IsPendingDestroy: false, Kind: LightKind.Directional } light)
                into.Add(light);
        }
    }

    internal override void SwitchedOn() => Module<RenderLists>.Current.Lights.Add(this);

    internal override void SwitchedOff() => Module<RenderLists>.Current.Lights.Remove(this);
}

/// <summary>How a light shines.</summary>
public enum LightKind
{
    /// <summary>Everywhere in one direction.</summary>
    Directional,
    /// <summary>From a point to all sides.</summary>
    Point,
    /// <summary>From a point into a cone.</summary>
    Spot,
}

/// <summary>Whether a light throws shadows.</summary>
public enum ShadowKind
{
    /// <summary>No.</summary>
    None,
    /// <summary>With hard edges.</summary>
    Hard,
    /// <summary>With soft edges.</summary>
    Soft,
}
