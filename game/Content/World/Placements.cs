/*
 * Fills one list of ornaments in the constructor, and turns it into a near or a far file on
 * demand. The landmarks are marked as occupied first, then each village takes its houses and
 * fields, and nature gets what is left, so earlier steps have precedence. One random sequence with
 * a fixed seed feeds them all, so an extra draw changes what is placed after it. Positions are (x,
 * z) pairs in a Vector2.
 */
using System.Numerics;
using Engine.Maths;
using SceneOrnament;

namespace Content.World;

/// <summary>Scatters villages, fields, woods and rocks over the island, and writes them as placement files.</summary>
internal sealed class Placements
{
    /// <summary>
    /// Ids are positions, counted from 1, in the list that Resources writes: the material, then
    /// each kind's detailed and far mesh. Oak, kind 1, gets 2 + 2 * 1 = 4, and 5 when far.
    /// </summary>
    private const int MaterialId = 1, FirstMeshId = 2;
    private const float TreeSpacing = 2.4f, FieldYaw = 18;

    private static readonly Ornament[] kinds = Enum.GetValues<Ornament>();

    private readonly Island island;
    private readonly Random random = new(11);
    private readonly DistanceField occupied = new(reach: 5);
    private readonly List<(Ornament Kind, Vector2 Position, float Yaw, float Scale)> placed = [];

    public Placements(Island island)
    {
        this.island = island;
        occupied.Add(Island.Castle, 10);
        occupied.Add(Island.Windmill, 3);
        occupied.Add(Island.Lighthouse, 3);
        foreach (var (center, radius) in island.Mountains)
            occupied.Add(center, radius * 0.85f);
        foreach (var (center, radius) in Island.Villages)
        {
            AddHouses(center, radius);
            AddFields(center + new Vector2(0.95f, -0.55f) * radius);
        }

        AddNature();
    }

    /// <summary>In the order of their ids.</summary>
    public static IEnumerable<Solid> Meshes() =>
        kinds.SelectMany(static kind => new[] { OrnamentModels.Make(kind, isDetailed: true), OrnamentModels.Make(kind, isDetailed: false) });

    /// <summary>The stored text of the <see cref="OrnamentResCollector"/> that the ids refer to.</summary>
    public static string Resources() => $$"""
        { "type": "{{typeof(OrnamentResCollector).FullName}}", "fields": { "ListRes": [
          "@ornament.material", {{string.Join(", ", Meshes().Select(static mesh => $"\"@ornaments.glb#{mesh.Name}\""))}} ] } }
        """;

    /// <summary>The far level has simpler meshes and leaves out what is too small to see.</summary>
    public byte[] ToFile(bool isDetailed)
    {
        // The list is static, so it is emptied first, or one level's records would end up in the
        // other's file.
        List<OrnamentIndividualityData> records = OrnamentDataCollector.ListMeshIndividualityData;
        records.Clear();
        // The comparison relies on Bush and Sheep staying last in Ornament.
        records.AddRange(placed.Where(ornament => isDetailed || ornament.Kind < Ornament.Bush).Select(ornament => new OrnamentIndividualityData
        {
            meshID = FirstMeshId + 2 * (int)ornament.Kind + (isDetailed ? 0 : 1),
            matID = MaterialId,
            pos = new(Coarse(ornament.Position.X), 0, Coarse(ornament.Position.Y)),
            rotation = Rotations.FromEuler(new(0, ornament.Yaw, 0)),
            scale = new(Coarse(ornament.Scale)),
            bounds = new(default, new(0.5f)),
        }));
        string path = Path.GetTempFileName();
        OrnamentDataCollector.Save(path);
        byte[] file = File.ReadAllBytes(path);
        File.Delete(path);
        return file;
    }

    // Round values make the zipped file several times smaller.
    private static float Coarse(float value) => MathF.Round(value * 8) / 8;

    private void AddHouses(Vector2 center, float radius)
    {
        for (int attempt = 0; attempt < radius * radius; attempt++)
        {
            Vector2 offset = new(random.Between(-1, 1), random.Between(-1, 1));
            Vector2 point = center + offset * radius;
            // The first test cuts the square of random points down to a circle. Beyond 0.66 of the
            // radius a house needs a road within 4, while IsFree keeps it more than 2.3 away from
            // one.
            if (offset.Length() < 1 && (island.Roads[point] < 4 || offset.Length() < 0.66f))
                TryPlace((Ornament)random.Next((int)Ornament.Cottage, (int)Ornament.Townhouse + 1), point, radius: 2.3f, yaw: 0, random.Between(0.95f, 1.2f));
        }
    }

    private void AddFields(Vector2 center)
    {
        // Negative, because a positive yaw about y turns x towards -z, which is a negative angle
        // in this plane.
        Matrix3x2 grid = Matrix3x2.CreateRotation(float.DegreesToRadians(-FieldYaw)) * Matrix3x2.CreateTranslation(center);
        for (int i = 0; i < 16; i++)
        {
            // Steps of 7.2 and 5.8 leave 0.8 between fields that measure 6.4 by 5.
            Vector2 point = Vector2.Transform(new Vector2(i % 4 - 1.5f, i / 4 - 1.5f) * new Vector2(7.2f, 5.8f), grid);
            if (random.Next(6) > 0 && IsFree(point, radius: 3))
                placed.Add((random.Next(3) > 0 ? Ornament.Wheat : Ornament.Cabbages, point, FieldYaw, 1));
        }

        // Afterwards, or each field would crowd out its neighbours.
        foreach (var field in placed.Where(static ornament => ornament.Kind is Ornament.Wheat or Ornament.Cabbages).TakeLast(16))
            occupied.Add(field.Position, 4);
    }

    private void AddNature()
    {
        const float edge = DistanceField.MapSize / 2;
        for (float z = -edge; z < edge; z += TreeSpacing)
        {
            for (float x = -edge; x < edge; x += TreeSpacing)
            {
                // Plants are not marked as occupied. A shift of at most 0.9 on a spacing of 2.4
                // keeps neighbours at least 0.6 apart.
                var point = new Vector2(x + random.Between(-0.9f, 0.9f), z + random.Between(-0.9f, 0.9f));
                // The yaw is only -10, 0 or 10 degrees, as it turns the shadow in the mesh along
                // with the plant.
                if (IsFree(point, radius: 1) && NatureAt(point) is { } kind)
                    placed.Add((kind, point, random.Next(-1, 2) * 10, random.Between(0.75f, kind == Ornament.Rock ? 1.7f : 1.25f)));
            }
        }
    }

    private Ornament? NatureAt(Vector2 point)
    {
        float forest = Island.Forest(point), chance = random.NextSingle();
        // A forest value of 0.2 gives a chance of 0.48. The limits leave a few trees in the open
        // and some gaps in the densest woods.
        if (chance < Math.Clamp(forest * 2.4f, 0.035f, 0.85f))
        {
            // The term with point.Y makes pines likelier towards +z and broadleaf trees towards
            // -z.
            float broadleaf = Noise.At(point / 26, seed: 9) - point.Y / 130 + random.Between(-0.35f, 0.35f);
            return broadleaf < 0.05f ? Ornament.Pine : random.Next(4) > 0 ? Ornament.Oak : Ornament.Maple;
        }

        // A roll whose condition fails goes on to the next arm, so away from the shore 8 to 39 can
        // give a sheep, but near it only 20 to 39.
        return random.Next(100) switch
        {
            < 6 => Ornament.Bush,
            < 8 => Ornament.Rock,
            < 20 when island.Land(point) < 5 => Ornament.Rock,
            < 40 when forest < -0.2f && Noise.At(point / 9, seed: 12) > 0.62f => Ornament.Sheep,
            _ => null,
        };
    }

    private void TryPlace(Ornament kind, Vector2 point, float radius, float yaw, float scale)
    {
        if (!IsFree(point, radius))
            return;
        placed.Add((kind, point, yaw, scale));
        occupied.Add(point, radius);
    }

    /// <summary>
    /// The shore needs 2.5 more than the other distances: a house with radius 2.3 needs over 4.8, a
    /// tree over 3.5.
    /// </summary>
    private bool IsFree(Vector2 point, float radius) => occupied[point] > radius && island.Roads[point] > radius && island.Land(point) > radius + 2.5f;
}
