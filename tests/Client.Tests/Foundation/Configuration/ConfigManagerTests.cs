using Builder.Configuration;
using Engine.Hosting;
using QUON.Common.Config;

namespace Client.Tests.Foundation.Configuration;

public sealed class ConfigManagerTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("quon-test-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void Records_are_shared_and_outlive_their_file()
    {
        using var host = new HeadlessHost();
        var manager = new BinaryFileConfigManager();
        manager.Init(WriteRecords("first", ("ball", new Toy { Price = 1 })));
        Toy ball = manager.GetEntityXmlByName<Toy>("ball")!;
        Assert.Same(ball, manager.GetEntityXmlByName<Creature>("ball"));
        Assert.Null(manager.GetEntityXmlByName<Dog>("ball"));

        manager.Init(WriteRecords("second", ("ball", new Toy { Price = 2 }), ("cube", new Toy { Price = 3 })));
        Assert.False(IsOpen("first"));
        Assert.Same(ball, manager.GetEntityXmlByName<Toy>("ball"));
        Assert.Equal(2, new BinaryFileConfigManager().GetEntityXmlByName<Toy>("ball")!.Price);
        Assert.Equal(["ball", "cube"], manager.GetAllXmls().Order());
        Assert.Empty(host.Entries);

        Assert.True(IsOpen("second"));
        manager.Clear();
        Assert.False(IsOpen("second"));
        Assert.Null(manager.GetEntityXmlByName<Toy>("cube"));
        Assert.Null(manager.GetXMLBytes("cube", out _));
        manager.Init(folder + "/missing");
        Assert.Equal(["can not find config: cube", "can not find config: cube", $"FileNotFoundException: Could not find file '{Path.GetFullPath(folder + "/missing")}'."],
            host.Entries.Select(entry => entry.Text));
    }

    [Fact]
    public void Rows_are_cached_and_missing_ids_are_logged()
    {
        using var host = new HeadlessHost();
        var file = new MemoryStream();
        ConfigFileWriter.Write(
            file,
            "sheet_cfg.dat",
            new ConfigSheet("ids", ById: new Dictionary<int, object> { [-1] = new Toy(), [1] = new Toy { Price = 1 } }),
            new ConfigSheet("keys", ByKey: new Dictionary<string, object> { ["a"] = new Toy { Price = 2 } }));
        var manager = new BinarySheetConfigManager();
        manager.Init(file);

        Toy row = manager.GetEntitySheetById<Toy>(1, "ids", true)!;
        Assert.Same(row, manager.GetEntitySheetById<Creature>(1, "ids", true));
        Assert.Null(manager.GetEntitySheetById<Dog>(1, "ids", true));
        Assert.Same(manager.GetEntitySheetById<Toy>("a", "keys", true), manager.GetEntitySheetById<Toy>("a", "keys", true));
        Assert.Null(manager.GetEntitySheetById<Toy>(-1, "ids", true));
        Assert.Null(manager.GetEntitySheetById<Toy>("b", "keys", true));
        Assert.Null(manager.GetEntitySheetById<Toy>("", "keys", true));
        Assert.Null(manager.GetEntitySheetById<Toy>(1, true));
        Assert.Empty(host.Entries);
        Assert.Null(manager.GetEntitySheetById<Toy>(2, "ids", false));
        Assert.Equal("Miss id : 2  Client.Tests.Foundation.Configuration.Toy", Assert.Single(host.Entries).Text);

        Assert.Equal(0, Allocations.Of(() => manager.GetEntitySheetById<Toy>(1, "ids", true), times: 1000));

        manager.Clear();
        Assert.False(file.CanRead);
    }

    [Fact]
    public void Only_keys_with_a_hash_sign_are_localised()
    {
        using var host = new HeadlessHost();
        Assert.Equal("#title", MultiLanguageSupport.GetString("#title", out bool cache));
        Assert.True(MultiLanguageSupport.SetGetString((string key, out bool keep) =>
        {
            keep = true;
            return key + "!";
        }, noLongerChanged: true));
        Assert.Equal("#title!", MultiLanguageSupport.GetString("#title", out cache));
        Assert.True(cache);
        Assert.Equal("title", MultiLanguageSupport.GetString("title", out cache));
        Assert.False(cache);
        Assert.False(MultiLanguageSupport.SetGetString(null, false));
    }

    [Theory]
    [InlineData("FF000080", 0xFF000080)]
    [InlineData("ff0000", 0xFF0000FF)]
    [InlineData("[255, 0, 0]", 0xFF0000FF)]
    [InlineData("255,0,0,128", 0xFF000080)]
    [InlineData("300,-1,0", 0x2CFF00FF)]
    [InlineData("1,2", 0)]
    [InlineData("1,2,x", 0)]
    [InlineData("FF0000\n", 0)]
    [InlineData("", 0)]
    public void Colours_are_parsed_from_hex_and_channel_lists(string text, uint expected)
    {
        Assert.Equal(expected != 0, TypeParser.ParseColor(text, out Color32 color));
        Assert.Equal(expected, (uint)TypeParser.getColorFromString(text));
        Assert.Equal(((byte)(expected >> 24), (byte)expected), (color.R, color.A));
    }

    [Fact]
    public void Vectors_and_rectangles_need_the_exact_number_of_components()
    {
        Assert.True(TypeParser.ParseVector3("[1.5, 2,-3e1]", out Vector3 three));
        Assert.Equal(new Vector3(1.5f, 2, -30), three);
        Assert.False(TypeParser.ParseVector3("1.5,2", out three));
        Assert.False(TypeParser.ParseVector3(" [1,2,3]", out three));
        Assert.False(TypeParser.ParseVector3("1,2,x", out three));
        Assert.Equal(Vector3.Zero, three);
        Assert.True(TypeParser.ParseVector2("1,2", out _));
        Assert.True(TypeParser.ParseRect("1,2,3,4", out Rect rect));
        Assert.Equal((1, 4), (rect.X, rect.Height));
    }

    private string WriteRecords(string file, params (string Name, object Record)[] records)
    {
        using FileStream stream = File.Create($"{folder}/{file}");
        ConfigFileWriter.Write(stream, "single_cfg.dat", records.ToDictionary(record => record.Name, record => record.Record));
        return stream.Name;
    }

    private bool IsOpen(string file)
    {
        try
        {
            new FileStream($"{folder}/{file}", FileMode.Open, FileAccess.ReadWrite, FileShare.None).Dispose();
            return false;
        }
        catch (IOException)
        {
            return true;
        }
    }
}
