using Builder.Configuration;
using Engine.Hosting;
using QUON.Common.Config;

namespace Client.Tests.Foundation.Configuration;

public sealed class StoreTests
{
    private static readonly HostSettings gameCodeHere = new() { Values = new Dictionary<string, string> { ["Config.GameAssembly"] = "Quon.Client.Tests" } };

    [Fact]
    public void A_record_is_read_as_its_own_type_where_that_fits()
    {
        using var host = new HeadlessHost(gameCodeHere);
        XmlDatabase store = XmlDatabase.Instance;
        var dog = new Dog { Name = "Rex", Age = 3, Toys = { new Toy { Name = "ball", Price = 2 } } };
        Assert.Equal("single_cfg.dat", store.AddToDatabaseFromStream(Records("data_dat/single_cfg.dat", ("rex", dog), ("ball", new Toy { Price = 7 }))));

        Assert.Equal(3, Assert.IsType<Dog>(store.Get<Creature>("rex")).Age);
        Assert.Equal(("Rex", "ball"), (store.Get<Dog>("rex")!.Name, store.Get<Dog>("rex")!.Toys.Single().Name));
        Assert.Null(store.Get<Toy>("rex"));
        Assert.Null(store.Get<Dog>("missing"));
        Assert.Null(store.Get<Dog>(""));

        // The base type's field 5 is flattened into the derived message.
        Assert.Equal([8, 7, 0x2A, 0], store.GetBytes("ball", out string? typeName));
        Assert.Equal("Client.Tests.Foundation.Configuration.Toy", typeName);
    }

    [Fact]
    public void A_record_of_a_type_that_the_game_lacks_is_read_as_the_type_asked_for()
    {
        using var host = new HeadlessHost();
        byte[] file = Records("a", ("ball", new Toy { Price = 7 })).ToArray();
        "Old"u8.CopyTo(file.AsSpan(file.AsSpan().IndexOf("Toy"u8)));
        XmlDatabase.Instance.AddToDatabaseFromStream(new MemoryStream(file));
        Assert.Equal(7, XmlDatabase.Instance.Get<Dog>("ball")!.Age);
    }

    [Theory]
    [InlineData("")]
    [InlineData("Quon.Client.Tests")]
    public void Records_of_the_game_and_of_the_client_keep_their_types_with_any_setting(string gameAssembly)
    {
        using var host = new HeadlessHost(new HostSettings { Values = new Dictionary<string, string> { ["Config.GameAssembly"] = gameAssembly } });
        XmlDatabase store = XmlDatabase.Instance;
        store.AddToDatabaseFromStream(Records("a", ("ball", new Toy()), ("rex", new Dog()), ("skill", new QUON.Config.ConfPveSkill())));
        Assert.Null(store.Get<Dog>("ball"));
        Assert.IsType<Dog>(store.Get<Creature>("rex"));
        Assert.Null(store.Get<Dog>("skill"));
    }

    [Fact]
    public void Of_two_rows_with_the_same_key_the_upper_middle_one_wins()
    {
        using var group = new GroupMetaInfo("game", "group");
        // Two records: type 0, length 1, and the row's number.
        group.BindStream(new MemoryStream([0, 0, 1, 0, 0, 0, 1, 0, 0, 1, 0, 0, 0, 2]));
        Assert.Equal([2], new IdSheetData(group, 2, [5, 5], [0, 7]).GetSheetBytes(5, out _));
        Assert.Equal([2], new KeySheetData(group, 2, ["a", "a"], [0, 7]).GetSheetBytes("a", out _));
    }

    [Fact]
    public void Record_names_are_unique_across_groups()
    {
        using var host = new HeadlessHost(gameCodeHere);
        XmlDatabase store = XmlDatabase.Instance;
        Stream first = Records("a", ("ball", new Toy { Price = 1 }));
        store.AddToDatabaseFromStream(first);
        Assert.Null(store.AddToDatabaseFromStream(first));
        store.AddToDatabaseFromStream(Records("b", ("ball", new Toy { Price = 2 }), ("cube", new Toy { Price = 3 })));
        Assert.Equal("Xml 'ball' is already existed !", Assert.Single(host.Entries).Text);

        Assert.NotNull(store.RemoveFromDatabase("b"));
        Assert.Equal((1, null), (store.Get<Toy>("ball")!.Price, store.Get<Toy>("cube")));
        Assert.Same(first, store.RemoveFromDatabase("a"));
        Assert.Null(store.RemoveFromDatabase("a"));
        Assert.Null(store.Get<Toy>("ball"));
        Assert.True(first.CanRead);
    }

    [Fact]
    public void Rows_are_found_by_id_or_by_key()
    {
        using var host = new HeadlessHost(gameCodeHere);
        SheetDatabase store = SheetDatabase.Instance;
        store.AddToDatabaseFromStream(Sheets(
            "sheet_cfg.dat",
            new ConfigSheet("ids", ById: new[] { 7, -5, 0 }.ToDictionary(id => id, object (id) => new Toy { Price = id })),
            new ConfigSheet("keys", ByKey: new[] { "b", "ab", "a", "\uFF5E", "😀" }.ToDictionary(key => key, object (key) => new Toy { Name = key })),
            new ConfigSheet("empty", ById: new Dictionary<int, object>())));

        Assert.Equal(-5, store.GetSheetItem<Toy>("ids", -5)!.Price);
        Assert.Null(store.GetSheetItem<Toy>("ids", 3));
        Assert.Null(store.GetSheetItem<Toy>("ids", "7"));
        Assert.Null(store.GetSheetItem<Toy>("empty", 0));
        Assert.Null(store.GetSheetItem<Toy>("missing", 0));
        Assert.Null(store.GetSheetItem<Toy>("keys", "B"));
        foreach (string key in store.GetSheetItemKeys("keys"))
            Assert.Equal(key, store.GetSheetItem<Toy>("keys", key)!.Name);
        Assert.Equal(["a", "ab", "b", "😀", "\uFF5E"], store.GetSheetItemKeys("keys"));
        Assert.Equal([-5, 0, 7], store.GetSheetItemIds("ids"));
        Assert.Empty(store.GetSheetItemIds("keys"));
        Assert.NotNull(store.GetSheetByte("ids", 7, out string? typeName));
        Assert.EndsWith(".Toy", typeName);
    }

    [Fact]
    public void A_large_sheet_opens_without_reading_its_rows()
    {
        using var host = new HeadlessHost(gameCodeHere);
        const int Rows = 100_000;
        var file = new CountingStream();
        ConfigFileWriter.Write(file, "large",
            new ConfigSheet("rows", ById: Enumerable.Range(0, Rows)
                .ToDictionary(id => id, object (id) => new Toy { Price = id, Name = new string('x', 100) })));

        SheetDatabase.Instance.AddToDatabaseFromStream(file);
        Assert.InRange(file.BytesRead, Rows * 8, Rows * 8 + 200);

        file.BytesRead = 0;
        Assert.Equal(99_999, SheetDatabase.Instance.GetSheetItem<Toy>("rows", 99_999)!.Price);
        Assert.InRange(file.BytesRead, 100, 120);
    }

    [Fact]
    public void Corrupt_files_fail_without_large_allocations()
    {
        using var host = new HeadlessHost(gameCodeHere);
        byte[] records = Records("single_cfg.dat", ("rex", new Dog { Name = "Rex", Toys = { new Toy() } }), ("ball", new Toy())).ToArray();
        byte[] sheets = Sheets(
            "sheet_cfg.dat",
            new ConfigSheet("ids", ById: new Dictionary<int, object> { [1] = new Toy { Price = 1 } }),
            new ConfigSheet("keys", ByKey: new Dictionary<string, object> { ["a"] = new Toy { Name = "a" } })).ToArray();
        var recordManager = new BinaryFileConfigManager();
        var sheetManager = new BinarySheetConfigManager();

        foreach (byte[] damaged in Damage(records))
        {
            AssertAllocatesLittle(() =>
            {
                recordManager.Init(new MemoryStream(damaged));
                foreach (string name in recordManager.GetAllXmls())
                {
                    recordManager.GetXMLBytes(name, out _);
                    new BinaryFileConfigManager().GetEntityXmlByName<Creature>(name);
                }
            });
            XmlDatabase.Instance.RemoveFromDatabase("single_cfg.dat");
            Assert.True(XmlDatabase.Instance.FindGroup("single_cfg.dat") == null);
        }

        foreach (byte[] damaged in Damage(sheets))
        {
            AssertAllocatesLittle(() =>
            {
                sheetManager.Init(new MemoryStream(damaged));
                sheetManager.GetSheetBytes(1, "ids", out _, false);
                new BinarySheetConfigManager().GetEntitySheetById<Toy>("a", "keys", false);
            });
        }

        // A file truncated in its second entry: the first is loaded, and is removed with the group.
        recordManager.Init(new MemoryStream(records[..(2 + 14 + 2 + 9 + 5)]));
        Assert.Equal(["rex"], recordManager.GetAllXmls());
        recordManager.Clear();
        Assert.Empty(recordManager.GetAllXmls());
    }

    private static IEnumerable<byte[]> Damage(byte[] file)
    {
        for (int i = 0; i < file.Length; i++)
        {
            yield return file[..i];
            foreach (byte garbage in new byte[] { 0x7F, 0xFF })
            {
                byte[] damaged = [.. file];
                damaged[i] = garbage;
                yield return damaged;
                damaged.AsSpan(i, Math.Min(4, file.Length - i)).Fill(garbage);
                yield return damaged;
            }
        }
    }

    private static void AssertAllocatesLittle(Action action)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        action();
        // The deserializer may allocate up to a megabyte for a string with a corrupt length.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 2 << 20);
    }

    private static MemoryStream Records(string group, params (string Name, object Record)[] records)
    {
        var file = new MemoryStream();
        ConfigFileWriter.Write(file, group, records.ToDictionary(record => record.Name, record => record.Record));
        return file;
    }

    private static MemoryStream Sheets(string group, params ConfigSheet[] sheets)
    {
        var file = new MemoryStream();
        ConfigFileWriter.Write(file, group, sheets);
        return file;
    }

    private sealed class CountingStream : MemoryStream
    {
        public long BytesRead { get; set; }

        public override int Read(byte[] buffer, int offset, int count)
        {
            int read = base.Read(buffer, offset, count);
            BytesRead += read;
            return read;
        }
    }
}
