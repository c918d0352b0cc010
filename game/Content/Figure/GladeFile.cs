/*
 * Builds the whole scenery as one Shape and returns it as a .glb with a single mesh. Paving, pines
 * and hills draw in turn from one Random with a fixed seed, so each run gives the same layout, and
 * an added or dropped draw shifts the values of all that follow.
 */
using System.Numerics;

namespace Content.Figure;

/// <summary>Writes the scenery that the figures stand in: a paved circle on a meadow, with pines and hills along +z.</summary>
internal static class GladeFile
{
    private const float PavedRadius = 2.7f;
    private const float StoneSize = 0.42f;

    private static readonly int[] stones = [0xB9AE9C, 0xC4B9A5, 0xADA494, 0xBFB19A], needles = [0x2F6B4F, 0x3A7A55, 0x2A5F4C];

    public static byte[] Make()
    {
        var random = new Random(4);
        // The meadow's top lies between the stones' undersides at -0.03 and their tops at 0, so
        // the stones stick out of it.
        Shape glade = new Shape().Tube(new(0x6B9A58), 12, new(-0.2f, 70, 70), new(-0.02f, 70, 70));
        Pave(glade, random);
        for (int i = 0; i < 70; i++)
            AddPine(glade, new(needles[i % needles.Length]), Between(random, -19, 19), Between(random, 17, 25), Between(random, 0.8f, 1.5f));
        for (int i = 0; i < 12; i++)
        {
            var foot = new Ring(0, Between(random, 8, 12), 7, X: i * 8 - 44, Z: Between(random, 42, 54));
            glade.Tube(new(i % 2 == 0 ? 0x7F93C0 : 0x8EA2CA), 5, foot, foot with { Y = Between(random, 5, 10), Width = 0, Depth = 0 });
        }

        var file = new GlbWriter();
        file.AddMesh(file.Scene.CreateNode("Glade"), glade);
        return file.ToBytes();
    }

    /// <summary>Hexagonal stones whose tops are at height 0.</summary>
    private static void Pave(Shape glade, Random random)
    {
        for (int column = -5; column <= 5; column++)
        {
            for (int row = -5; row <= 5; row++)
            {
                // Odd columns are shifted by half a row, which puts all six neighbours at a
                // distance of 2 * StoneSize = 0.84. For negative odd columns, too, column & 1 is
                // 1.
                Vector2 centre = new Vector2(column * MathF.Sqrt(3), row * 2 + (column & 1)) * StoneSize;
                var top = new Ring(0, StoneSize * 0.96f, StoneSize * 0.96f, X: centre.X, Z: centre.Y);
                if (centre.Length() < PavedRadius)
                    glade.Tube(new(stones[random.Next(stones.Length)]), 6, top with { Y = -0.03f }, top);
            }
        }
    }

    private static void AddPine(Shape glade, Paint paint, float x, float z, float size)
    {
        glade.Tube(new(0x5C4030), 5, At(0, 0.14f), At(0.7f, 0.12f));
        // The repeated height 1.7 makes a step: the lower cone narrows to 0.35, then the upper one
        // starts at 0.68 and ends in a point.
        glade.Tube(paint, 6, At(0.5f, 0.95f), At(1.7f, 0.35f), At(1.7f, 0.68f), At(3.3f, 0));

        Ring At(float height, float radius) => new(height * size, radius * size, radius * size, X: x, Z: z);
    }

    private static float Between(Random random, float min, float max) => float.Lerp(min, max, random.NextSingle());
}
