/*
 * Builds the island's large models, one named Solid each, out of boxes, lathes, roofs and single
 * faces. Shapes pass through the Solid's current Transform, so At or a new Transform moves only
 * what is added after it, and the order of the statements decides where a part ends up. Mountains
 * and Buildings carry island positions in their vertices, whereas Windmill, Sails, Boat and Camp
 * are modelled around their own origin.
 */
using System.Numerics;
using Engine.Maths;
using static Content.World.Palette;

namespace Content.World;

/// <summary>The meshes that ordinary renderers draw, and that therefore cast real shadows.</summary>
internal static class Landmarks
{
    public static Solid[] Make(Island island) => [Ground(), Mountains(island), Buildings(island), Windmill(), Sails(), Boat(), Camp()];

    private static Solid Ground()
    {
        const float reach = 900;
        return new Solid("Ground").Face(0xFFFFFF, new(-reach, 0, -reach), new(-reach, 0, reach), new(reach, 0, reach), new(reach, 0, -reach));
    }

    private static Solid Mountains(Island island)
    {
        var solid = new Solid("Mountains");
        // The fixed seed gives the same mountains in each run. Shapes and colours draw from this
        // one sequence, so one more draw changes the later mountains too.
        var random = new Random(5);
        foreach (var (center, radius) in island.Mountains)
        {
            float height = random.Between(0.95f, 1.3f);
            // The point is in the mountain's own units, before At scales it, so times the radius
            // it is a height in the world. At radius 10 and height 1.2, the centre of a tip
            // triangle is near (2 * 0.82 + 1) / 3 * 1.2 * 10 = 10.56, just above the highest
            // limit. The random offset frays the borders between the colours.
            int ColorAt(Vector3 point) => (point.Y * radius + random.Between(-1.2f, 1.2f)) switch
            {
                > 10.5f => 0xF6F8FC,
                > 5.5f => 0x9A9AA6,
                > 2 => 0x8D8A88,
                _ => 0x6E9A52,
            };
            Vector2[] rings = [new(1, 0), new(0.8f, 0.16f), new(0.58f, 0.38f), new(0.38f, 0.6f), new(0.18f, 0.82f), new(0, 1)];
            solid.At(center, random.Between(0, 360), radius).Lump(ColorAt, random, 0.17f, 9, [.. rings.Select(ring => ring with { Y = ring.Y * height })]);
        }

        return solid;
    }

    private static Solid Buildings(Island island)
    {
        var solid = new Solid("Buildings");
        AddCastle(solid.At(Island.Castle, yaw: 14));
        // At(default) leaves the castle's transform. The blue disc's radius of 1.25 reaches under
        // the rim, whose inner radius is 1.2, so no gap shows.
        solid.At(default).Lathe(Stone, default, 8, new(1.5f, 0), new(1.5f, 0.6f), new(1.2f, 0.6f)).Lathe(0x58B8DC, default, 8, new(1.25f, 0.5f), new(0, 0.5f));
        solid.Lathe(Stone, default, 6, new(0.3f, 0.5f), new(0.2f, 1.3f), new(0.6f, 1.6f), new(0, 1.7f));

        solid.At(Island.Lighthouse);
        // Each band's top radius is the next one's bottom radius: band 0 goes from 1.6 to 1.47,
        // band 1 from 1.47 to 1.34. Five bands of 1.4 end at height 7, where the next part starts.
        for (int band = 0; band < 5; band++)
            solid.Lathe(band % 2 == 0 ? Canvas : Banner, new(0, band * 1.4f, 0), 8, new(1.6f - band * 0.13f, 0), new(1.47f - band * 0.13f, 1.4f));
        solid.Lathe(Opening, new(0, 7, 0), 8, new(1.4f, 0), new(1.4f, 0.3f), new(0, 0.3f)).Lathe(0xFFE08A, new(0, 7.3f, 0), 8, new(0.7f, 0), new(0.7f, 1));
        solid.Lathe(Banner, new(0, 8.3f, 0), 8, new(1.1f, 0), new(0, 1.1f));

        foreach (var (start, end) in island.Bridges)
        {
            Vector2 span = end - start;
            // The block's length runs along z, so the yaw is measured from z towards x: a span of
            // (5, 0) gives 90 degrees. The extra 1 carries the deck half a unit past each end.
            solid.At((start + end) / 2, float.RadiansToDegrees(MathF.Atan2(span.X, span.Y))).Block(Planks, default, new(2.6f, 0.35f, span.Length() + 1));
            solid.Block(Timber, new(-1.3f, 0, 0), new(0.25f, 0.9f, span.Length())).Block(Timber, new(1.3f, 0, 0), new(0.25f, 0.9f, span.Length()));
        }

        return solid;
    }

    private static void AddCastle(Solid solid)
    {
        const float half = 6, wallHeight = 3.2f;
        solid.Block(0xB9AE98, default, new(2 * half, 0.1f, 2 * half));
        foreach (float side in (float[])[-half, half])
        {
            solid.Block(Stone, new(0, 0, side), new(2 * half, wallHeight, 1)).Block(Stone, new(side, 0, 0), new(1, wallHeight, 2 * half));
            // Eight steps from -4.2 to 4.2; the limit of 4.5 keeps the last one in spite of
            // rounding in the sum.
            for (float along = -4.2f; along < 4.5f; along += 1.2f)
            {
                solid.Block(Stone, new(along, wallHeight, side * 1.05f), new(0.65f, 0.6f, 0.4f));
                solid.Block(Stone, new(side * 1.05f, wallHeight, along), new(0.4f, 0.6f, 0.65f));
            }

            AddTower(solid, new(side, 0, -half), radius: 1.4f, height: 5);
            AddTower(solid, new(side, 0, half), radius: 1.4f, height: 5);
        }

        solid.Block(Stone, new(0, 0, -half), new(3.6f, 4.4f, 2)).Roof(Slate, Stone, new(0, 4.4f, -half), new(4, 1.3f, 2.5f));
        solid.Block(Timber, new(0, 0, -half - 1), new(1.8f, 2.5f, 0.15f)).Block(Banner, new(0, 2.9f, -half - 1), new(0.9f, 1.2f, 0.1f));
        solid.Block(Plaster, new(-0.8f, 0, 1.5f), new(6, 6, 4.4f)).Roof(Slate, Plaster, new(-0.8f, 6, 1.5f), new(6.4f, 2.4f, 5));
        for (float x = -2.8f; x < 1; x += 1.5f)
            solid.Block(Opening, new(x, 4.1f, -0.7f), new(0.55f, 1.1f, 0.1f));
        AddTower(solid, new(2.6f, 0, 0.4f), radius: 1.6f, height: 9.5f);
        // The tower's roof ends at 9.5 + 1.6 * 2.3 = 13.18, so the pole starts just inside its
        // tip.
        AddFlag(solid, new(2.6f, 13, 0.4f), height: 2.4f);
    }

    private static void AddTower(Solid solid, Vector3 foot, float radius, float height) => solid
        .Lathe(Stone, foot, 8, new(radius * 1.1f, 0), new(radius, height - 1), new(radius * 1.2f, height - 0.7f), new(radius * 1.2f, height))
        .Lathe(Slate, foot, 8, new(radius * 1.4f, height), new(0, height + radius * 2.3f))
        .Block(Opening, foot + new Vector3(0, height - 2.3f, -radius * 0.9f), new(0.4f, 0.9f, 0.3f));

    private static void AddFlag(Solid solid, Vector3 foot, float height) =>
        solid.Block(Timber, foot, new(0.14f, height, 0.14f)).Block(Banner, foot + new Vector3(0.9f, height - 1, 0), new(1.7f, 0.95f, 0.06f));

    private static Solid Windmill() => new Solid("Windmill")
        .Lathe(Plaster, default, 8, new(1.9f, 0), new(1.25f, 5))
        .Lathe(Tiles, default, 8, new(1.55f, 5), new(1.1f, 6), new(0, 6.7f))
        .Block(Timber, new(0, 0, -1.7f), new(0.8f, 1.4f, 0.3f));

    private static Solid Sails()
    {
        var solid = new Solid("Sails");
        for (int angle = 0; angle < 360; angle += 90)
        {
            // Turns about z, which At cannot do. The cloth sits to one side of its arm and turns
            // with it, so the four arms look alike around the hub at the origin.
            solid.Transform = Matrix4.Place(default, Rotations.FromEuler(new(0, 0, angle)), Vector3.One);
            solid.Block(Timber, default, new(0.18f, 4.2f, 0.18f)).Block(Canvas, new(0.55f, 1, 0), new(1, 3.1f, 0.06f));
        }

        return solid;
    }

    private static Solid Boat()
    {
        // The small x scale squeezes the round lathe into a hull. Normals stay right, because Face
        // transforms the corners before the normal is computed from them.
        var solid = new Solid("Boat") { Transform = Matrix4.Place(default, Quaternion.Identity, new(0.42f, 1, 1)) };
        solid.Lathe(Timber, default, 8, new(1.9f, 0), new(2.6f, 0.8f)).Lathe(Planks, default, 8, new(2.6f, 0.8f), new(0, 0.7f));
        // Without this reset, the mast and sails would be squeezed as well.
        solid.At(default).Block(Timber, new(0, 0.7f, 0.2f), new(0.15f, 4.2f, 0.15f));
        Vector3[] mainsail = [new(0, 1.4f, 0.1f), new(0, 4.8f, 0.1f), new(0.6f, 1.4f, -2.2f)];
        Vector3[] jib = [new(0, 1.2f, 2.4f), new(0, 4.2f, 0.3f), new(0.4f, 1.3f, 0.4f)];
        // A face has one winding and one normal, so each sail is added again with its corners
        // reversed to serve the other side.
        return solid.Face(Canvas, mainsail).Face(Canvas, [.. mainsail.Reverse()]).Face(Banner, jib).Face(Banner, [.. jib.Reverse()]);
    }

    private static Solid Camp()
    {
        var solid = new Solid("Camp").Lathe(0xC2A670, default, 12, new(6.6f, 0.05f), new(0, 0.05f));
        solid.Lathe(DarkStone, default, 7, new(1.1f, 0), new(0.8f, 0.35f), new(0, 0.2f));
        solid.Lathe(0xFF9A2E, default, 5, new(0.4f, 0.2f), new(0.6f, 0.7f), new(0, 1.9f));
        // Added before the loops, whose At calls would turn it along with the tents.
        AddFlag(solid, new(1.8f, 0, -3), height: 4);
        // Tents at -105, -35, 35 and 105 degrees leave the -z side open, where the flag stands.
        for (int angle = -105; angle <= 105; angle += 70)
        {
            solid.At(default, angle).Lathe(Canvas, new(0, 0, 4), 6, new(1.8f, 0), new(1.6f, 1.2f));
            solid.Lathe(Banner, new(0, 0, 4), 6, new(1.8f, 1.2f), new(0, 2.8f));
        }

        // The fence leaves out 40 degrees around -z. For odd negative angles & still gives 1,
        // where % would give -1, so the posts alternate between 1.2 and 1.4.
        for (int angle = -160; angle <= 160; angle += 5)
            solid.At(default, angle).Lathe(Planks, new(0, 0, 6.6f), 4, new(0.32f, 0), new(0.32f, 1.2f + (angle & 1) * 0.2f), new(0, 1.8f));
        return solid;
    }
}
