using Engine.Application;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>A light source. Directional and spot lights shine along the transform's +z axis.</summary>
public sealed class Light : Component
{
    public LightKind Kind { get; set; }
    public Color Color { get; set; } = Color.White;
    /// <summary>The factor that the colour is multiplied by.</summary>
    public float Intensity { get; set; } = 1;
    /// <summary>The range of a point or spot light, in world units.</summary>
    public float Range { get; set; } = 10;
    /// <summary>The darkness of the shadows, from 0 to 1.</summary>
    public float ShadowStrength { get; set; } = 1;
    /// <summary>Whether the shadows have soft edges. A <see cref="ShadowStrength"/> of 0 switches them off, not <see cref="ShadowKind.None"/>.</summary>
    public ShadowKind Shadows { get; set; }

    /// <summary>Clears the list and fills it with all active directional lights, in creation order.</summary>
    public static void GetDirectional(List<Light> into)
    {
        ArgumentNullException.ThrowIfNull(into);
        into.Clear();
        CreationList<Light> lights = Module<RenderLists>.Current.Lights;
        for (int i = 0; i < lights.Count; i++)
        {
            if (lights[i].OrNull() is { Kind: LightKind.Directional } light)
                into.Add(light);
        }
    }

    internal override void SwitchedOn() => Module<RenderLists>.Current.Lights.Add(this);

    internal override void SwitchedOff() => Module<RenderLists>.Current.Lights.Remove(this);
}

/// <summary>The shape of a light source.</summary>
public enum LightKind
{
    /// <summary>Parallel light without attenuation.</summary>
    Directional,
    /// <summary>Shines from a point in all directions.</summary>
    Point,
    /// <summary>Shines from a point in a cone of 60 degrees.</summary>
    Spot,
}

/// <summary>The kind of shadows that a light casts.</summary>
public enum ShadowKind
{
    None,
    /// <summary>Shadows with hard edges.</summary>
    Hard,
    /// <summary>Shadows with filtered edges.</summary>
    Soft,
}
