namespace Engine.Maths;

/// <summary>Converts between linear colors, as glTF stores them, and the sRGB values that the engine draws. Alpha is left as it is.</summary>
public static class Srgb
{
    public static Color FromLinear(Vector4 linear) => new(Encode(linear.X), Encode(linear.Y), Encode(linear.Z), linear.W);

    public static Vector4 ToLinear(Vector4 srgb) => new(Decode(srgb.X), Decode(srgb.Y), Decode(srgb.Z), srgb.W);

    private static float Encode(float value) => value <= 0.0031308f ? value * 12.92f : (float)(1.055 * Math.Pow(value, 1 / 2.4) - 0.055);

    private static float Decode(float value) => value <= 0.04045f ? value / 12.92f : (float)Math.Pow((value + 0.055) / 1.055, 2.4);
}
