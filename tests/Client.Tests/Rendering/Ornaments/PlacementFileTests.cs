using Engine.Graphics;
using Engine.Hosting;
using Engine.Scene;
using SceneOrnament;

namespace Client.Tests.Rendering.Ornaments;

public sealed class PlacementFileTests : IDisposable
{
    private static readonly List<OrnamentIndividualityData> records = OrnamentDataCollector.ListMeshIndividualityData;

    private readonly string folder = Directory.CreateTempSubdirectory("quon-placement-").FullName;

    private string FilePath => Path.Combine(folder, "level.bytes");

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    [InlineData(2, false)]
    public void A_file_from_another_tool_is_read_field_by_field_and_saved_back(byte flag, bool alwaysDisplay)
    {
        byte[] file = [.. Write(count: 1)[..^1], flag];
        File.WriteAllBytes(FilePath, [.. file, 9, 9, 9]);
        OrnamentDataCollector.Read(FilePath);

        OrnamentIndividualityData record = Assert.Single(records);
        Assert.Equal((7, -8, alwaysDisplay), (record.meshID, record.matID, record.alwaysDisplay));
        Assert.Equal((new Vector3(1, 2, 3), new Quaternion(4, 5, 6, 7), new Vector3(8, 9, 10)), (record.pos, record.rotation, record.scale));
        Assert.Equal(new Box(new(11, 12, 13), new(14, 15, 16)), record.bounds);

        OrnamentDataCollector.Save(FilePath);
        Assert.Equal([.. file[..^1], alwaysDisplay ? (byte)1 : (byte)0], File.ReadAllBytes(FilePath));
        Assert.Single(Directory.GetFiles(folder));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(-5)]
    public void A_count_of_zero_or_less_empties_the_list(int count)
    {
        records.Add(new());
        Write(count);
        OrnamentDataCollector.Read(FilePath);
        Assert.Empty(records);
    }

    [Theory]
    [InlineData(1, 0)]
    [InlineData(1, 3)]
    [InlineData(1, 76)]
    [InlineData(2, 77)]
    [InlineData(int.MaxValue, 77)]
    [InlineData(58_835_169, 77)] // 4 + 73 × count wraps to 45 in 32 bits.
    public void A_file_shorter_than_its_count_is_rejected_and_the_list_is_kept(int count, int length)
    {
        File.WriteAllBytes(FilePath, Write(count)[..length]);
        OrnamentIndividualityData[] before = [new(), new()];
        records.Clear();
        records.AddRange(before);
        Assert.Contains(FilePath, Assert.Throws<InvalidDataException>(() => OrnamentDataCollector.Read(FilePath)).Message);
        Assert.Equal(before, records);
    }

    [Fact]
    public void A_failed_save_keeps_the_old_file()
    {
        byte[] old = Write(count: 1);
        records.Add(null!);
        Assert.Throws<NullReferenceException>(() => OrnamentDataCollector.Save(FilePath));
        records.Clear();
        Assert.Equal(old, File.ReadAllBytes(FilePath));
    }

    [Fact]
    public void Resource_ids_are_list_positions_and_survive_an_early_AddRes()
    {
        using var host = new HeadlessHost();
        Mesh twice = new(), once = new(), added = new();
        var collector = DataObject.Create<OrnamentResCollector>();
        collector.ListRes = [twice, null, once, twice];
        Assert.Null(collector.GetRes(3));

        collector.AddRes(added);
        Assert.Equal([4, 3, 5, -1, -1], new[] { twice, once, added, new(), null }.Select(collector.GetID));
        Assert.Equal([null, twice, null, once, twice, added, null], Enumerable.Range(0, 7).Select(collector.GetRes));
    }

    /// <summary>Writes one record under any count.</summary>
    private byte[] Write(int count)
    {
        using (var writer = new BinaryWriter(File.Create(FilePath)))
        {
            writer.Write(count);
            writer.Write(7);
            writer.Write(-8);
            for (float value = 1; value <= 16; value++)
                writer.Write(value);
            writer.Write(true);
        }

        return File.ReadAllBytes(FilePath);
    }
}
