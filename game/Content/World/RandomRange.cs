/*
 * Scales a random draw from 0 to 1 linearly to a range.
 */
namespace Content.World;

internal static class RandomRange
{
    public static float Between(this Random random, float min, float max) => float.Lerp(min, max, random.NextSingle());
}
