/*
 * Hashes the corners of an integer grid and blends them smoothly, so equal points and seeds give
 * equal values.
 */
using System.Numerics;

namespace Content.World;

/// <summary>Smooth value noise between about -1 and 1, with features about one unit wide.</summary>
internal static class Noise
{
    public static float At(Vector2 point, int seed, int octaves = 1)
    {
        float sum = 0;
        // Each octave doubles the frequency and halves the weight, so two octaves can reach 1.5.
        for (int octave = 0; octave < octaves; octave++)
            sum += Layer(point * (1 << octave), seed * 16 + octave) / (1 << octave);
        return sum;
    }

    private static float Layer(Vector2 point, int seed)
    {
        // Floor, since a cast alone would turn -0.3 into 0 instead of -1.
        int x = (int)MathF.Floor(point.X), y = (int)MathF.Floor(point.Y);
        float u = Ease(point.X - x), v = Ease(point.Y - y);
        return float.Lerp(float.Lerp(Hash(x, y, seed), Hash(x + 1, y, seed), u), float.Lerp(Hash(x, y + 1, seed), Hash(x + 1, y + 1, seed), u), v);
    }

    private static float Ease(float t) => t * t * (3 - 2 * t);

    private static float Hash(int x, int y, int seed)
    {
        uint hash = (uint)(x * 374761393 + y * 668265263 + seed * 1442695041);
        hash = (hash ^ hash >> 13) * 1274126177u;
        // Maps 0 to -1 and 65535 to 1.
        return ((hash ^ hash >> 16) & 0xFFFF) / 32767.5f - 1;
    }
}
