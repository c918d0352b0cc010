using Engine.Rendering;

/// <summary>What the main light's shadow map and a character's own have in common.</summary>
internal static class ShadowMaps
{
    /// <summary>The width of one texel in world units, for an orthographic projection.</summary>
    public static float TexelSize(in Matrix4 projection, float resolution) => 2 / projection[0, 0] / resolution;

    /// <summary>Strength, softness, and the scale and offset that fade shadows out over the last tenth of the distance.</summary>
    public static Vector4 Parameters(Light light, bool isSoft, float distance)
    {
        float fadeStart = 0.9f * distance;
        return new(light.ShadowStrength, isSoft ? 1 : 0, 1 / (distance - fadeStart), -fadeStart / (distance - fadeStart));
    }

    public static Vector4 Size(int width, int height) => new(1f / width, 1f / height, width, height);
}
