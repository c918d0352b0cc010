/*
 * Builds one ornament at a time from simple shapes, in a detailed form and mostly a plainer one of
 * about the same outline. Make picks the recipe. All but the fields end with WithShadow, which
 * projects the vertices added so far and so must come last. Because that shadow is part of the
 * mesh, a house gets its yaw here, before the shadow is cast, and not from its placement.
 */
using System.Numerics;
using static Content.World.Palette;

namespace Content.World;

/// <summary>What the placement files can refer to. The two house orientations are separate meshes, because each carries its shadow.</summary>
internal enum Ornament { Pine, Oak, Maple, Rock, Cottage, TurnedCottage, Barn, Townhouse, Wheat, Cabbages, Bush, Sheep }

/// <summary>The ornaments' meshes in two levels of detail.</summary>
internal static class OrnamentModels
{
    public static Solid Make(Ornament kind, bool isDetailed)
    {
        // Placements.Resources refers to the meshes by these names, such as "Pine" and "Pine far".
        var solid = new Solid(kind + (isDetailed ? "" : " far"));
        // Seeded by the kind, so both levels start the same sequence and each run gives the same
        // shapes.
        var random = new Random((int)kind);
        return kind switch
        {
            Ornament.Pine => Pine(solid, isDetailed),
            Ornament.Oak => Broadleaf(solid, 0x62A83F, random, isDetailed),
            Ornament.Maple => Broadleaf(solid, 0xE59A35, random, isDetailed),
            Ornament.Rock => solid.Lump(static _ => DarkStone, random, 0.25f, isDetailed ? 5 : 3, new(0.9f, 0), new(0.65f, 0.65f), new(0, 0.9f)).WithShadow(),
            Ornament.Cottage => House(solid.At(default, yaw: 28), Tiles, Plaster, new(3, 1.6f, 2.2f), isDetailed),
            Ornament.TurnedCottage => House(solid.At(default, yaw: -52), Tiles, Plaster, new(2.8f, 1.7f, 2.2f), isDetailed),
            Ornament.Barn => House(solid.At(default, yaw: -20), Thatch, Planks, new(3.4f, 1.4f, 2.3f), isDetailed),
            Ornament.Townhouse => House(solid.At(default, yaw: 48), Slate, Plaster, new(2.6f, 2.6f, 2.3f), isDetailed),
            Ornament.Wheat => Field(solid, 0xE9C358, 0xC79A42, isDetailed),
            Ornament.Cabbages => Field(solid, 0x7CBB4C, 0x8A6442, isDetailed),
            Ornament.Bush => solid.Lump(static _ => 0x4F9A45, random, 0.15f, 5, new(0.6f, 0), new(0.6f, 0.5f), new(0, 0.85f)).WithShadow(),
            _ => solid.Block(Canvas, new(0, 0.15f, 0), new(0.9f, 0.5f, 0.55f)).Block(Opening, new(-0.55f, 0.4f, 0), new(0.3f)).WithShadow(),
        };
    }

    private static Solid Pine(Solid solid, bool isDetailed)
    {
        // A single cone with the same tip at 4.1 stands for the three tiers, and the trunk is left
        // out.
        if (!isDetailed)
            return solid.Lathe(0x34855A, default, 4, new(1.4f, 0.3f), new(0, 4.1f)).WithShadow(maxCorners: 5);
        return Trunk(solid, height: 0.8f)
            .Lathe(0x2C7653, default, 6, new(1.3f, 0.7f), new(0, 2.8f))
            .Lathe(0x35875A, default, 5, new(1.02f, 1.7f), new(0, 3.5f))
            .Lathe(0x439963, default, 5, new(0.68f, 2.7f), new(0, 4.1f))
            .WithShadow();
    }

    private static Solid Broadleaf(Solid solid, int color, Random random, bool isDetailed) => isDetailed
        ? Trunk(solid, height: 1.3f).Lump(_ => color, random, 0.12f, 6, new(0.85f, 1.05f), new(1.35f, 1.85f), new(0.95f, 2.7f), new(0, 3.1f)).WithShadow()
        : solid.Lathe(color, default, 4, new(1.5f, 1), new(1.15f, 2.4f), new(0, 3.1f)).WithShadow(maxCorners: 5);

    private static Solid Trunk(Solid solid, float height) => solid.Lathe(Timber, default, 3, new(0.28f, 0), new(0.2f, height));

    private static Solid House(Solid solid, int roof, int walls, Vector3 size, bool isDetailed)
    {
        // The roof starts 0.1 below the top of the walls, so no gap shows, and juts out 0.15 at
        // each gable and 0.25 at each eave.
        solid.Block(walls, default, size).Roof(roof, walls, new(0, size.Y - 0.1f, 0), new(size.X + 0.3f, 1.35f, size.Z + 0.5f));
        // Window rows start at 0.55 and repeat every 1.1 while below size.Y - 0.7. The townhouse,
        // 2.6 high, gets rows at 0.55 and 1.65; the lower houses get one.
        if (isDetailed)
        {
            // The chimney starts under the roof and ends at size.Y + 1.6, which is 0.35 above the
            // ridge.
            solid.Block(DarkStone, new(size.X * 0.28f, size.Y + 0.4f, 0.3f), new(0.4f, 1.2f, 0.4f));
            solid.Block(Timber, new(-0.6f, 0, -size.Z / 2), new(0.6f, 1, 0.1f));
            // Each window is a bar through the whole house, which shows on two walls.
            for (float height = 0.55f; height < size.Y - 0.7f; height += 1.1f)
                solid.Block(Opening, new(0.6f, height, 0), new(0.5f, 0.5f, size.Z + 0.06f)).Block(Opening, new(0, height, 0), new(size.X + 0.06f, 0.5f, 0.5f));
        }

        return solid.WithShadow(maxCorners: 12);
    }

    private static Solid Field(Solid solid, int crop, int soil, bool isDetailed)
    {
        // The far level has no crop rows, so the slab itself takes the crop's colour.
        solid.Block(isDetailed ? soil : crop, default, new(6.4f, 0.1f, 5));
        for (int row = -2; row <= 2 && isDetailed; row++)
            solid.Roof(crop, crop, new(0, 0.1f, row * 0.94f), new(6, 0.3f, 0.76f));
        return solid;
    }
}
