using Engine.Graphics;
using Engine.Rendering;

/// <summary>What the main light's shadow map and a character's own have in common.</summary>
internal static class ShadowMaps
{
    /// <summary>The shadow map format where the GPU can draw into it, else plain depth.</summary>
    public static PixelFormat Format => GraphicsFacts.Supports(PixelFormat.ShadowDepth) ? PixelFormat.ShadowDepth : PixelFormat.Depth24;

    /// <summary>The property ids of a box filter's four offsets: the prefix followed by 0 to 3.</summary>
    public static int[] OffsetIds(string prefix) => [.. Enumerable.Range(0, 4).Select(i => Shader.Property(prefix + i))];

    /// <summary>The width of one texel in world units, for an orthographic projection.</summary>
    public static float TexelSize(in Matrix4 projection, float resolution) => 2 / projection[0, 0] / resolution;

    /// <summary>The projection that receivers use: its depth is negated where the depth buffer is reversed.</summary>
    public static Matrix4 ReceiverProjection(Matrix4 projection, PixelFormat format)
    {
        if (!GraphicsFacts.ReversedDepth || format != PixelFormat.ShadowDepth)
            return projection;
        for (int column = 0; column < 4; column++)
            projection[2, column] = -projection[2, column];
        return projection;
    }

    /// <summary>Strength, softness, and the scale and offset that fade shadows out over the last tenth of the distance.</summary>
    public static Vector4 Parameters(Light light, bool isSoft, float distance)
    {
        float fadeStart = 0.9f * distance;
        return new(light.ShadowStrength, isSoft ? 1 : 0, 1 / (distance - fadeStart), -fadeStart / (distance - fadeStart));
    }

    public static Vector4 Size(int width, int height) => new(1f / width, 1f / height, width, height);

    public static void SetBoxFilter(CommandList commands, int[] offsetIds, int width, int height)
    {
        float x = 0.5f / width, y = 0.5f / height;
        commands.SetGlobal(offsetIds[0], new Vector4(-x, -y, 0, 0));
        commands.SetGlobal(offsetIds[1], new Vector4(x, -y, 0, 0));
        commands.SetGlobal(offsetIds[2], new Vector4(-x, y, 0, 0));
        commands.SetGlobal(offsetIds[3], new Vector4(x, y, 0, 0));
    }
}
