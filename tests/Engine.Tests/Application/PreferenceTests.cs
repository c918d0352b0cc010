using Engine.Application;
using Engine.Hosting;

namespace Engine.Tests.Application;

public sealed class PreferenceTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("quon-test-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void Values_survive_a_restart_with_their_type()
    {
        using (new HeadlessHost(new() { Persistent = folder }))
        {
            Task.Run(() => Preferences.SetInt("k", 3)).Wait();
            Preferences.SetText("text", "你好");
            Preferences.SetFloat("float", 0.1f);
            Preferences.SetFloat("endless", float.PositiveInfinity);
            Preferences.SetText("gone", "x");
            Preferences.Delete("gone");
            Preferences.Save();
        }

        using (new HeadlessHost(new() { Persistent = folder }))
        {
            Assert.Equal((3, "", "你好", 0.1f), (Preferences.GetInt("k"), Preferences.GetText("k"), Preferences.GetText("text"), Preferences.GetFloat("float")));
            Assert.Equal(float.PositiveInfinity, Preferences.GetFloat("endless"));
            Assert.False(Preferences.Has("gone"));
        }
    }

    [Fact]
    public void A_damaged_file_is_set_aside_and_reported_once()
    {
        File.WriteAllText(folder + "/preferences.json", "{\"Texts\": {\"a\":");
        using var host = new HeadlessHost(new() { Persistent = folder });
        Assert.Equal("missing", Preferences.GetText("a", "missing"));
        Preferences.SetText("a", "new");
        Preferences.Save();
        Assert.Single(host.Entries);
        Assert.Equal("{\"Texts\": {\"a\":", File.ReadAllText(Assert.Single(Directory.GetFiles(folder, "*.damaged-*"))));
    }

    [Fact]
    public void A_file_saved_by_an_editor_with_a_byte_order_mark_is_read()
    {
        File.WriteAllText(folder + "/preferences.json", "\uFEFF{\"Ints\": {\"a\": 5}}");
        using var host = new HeadlessHost(new() { Persistent = folder });
        Assert.Equal(5, Preferences.GetInt("a"));
        Assert.Empty(host.Entries);
    }

    [Fact]
    public void Saving_waits_while_another_program_has_the_file_open()
    {
        using var host = new HeadlessHost(new() { Persistent = folder });
        // Only Windows refuses to replace an open file. A folder in its place has the same effect everywhere.
        string path = folder + "/preferences.json";
        Directory.CreateDirectory(path);
        Log.Written += _ => Directory.Delete(path);
        Preferences.SetInt("score", 1);
        Preferences.Save();
        Assert.Contains("\"score\": 1", File.ReadAllText(path));
    }

    [Fact]
    public void Saving_keeps_what_another_window_of_the_game_has_saved()
    {
        using (new HeadlessHost(new() { Persistent = folder }))
        {
            Preferences.SetInt("score", 1);
            Preferences.SetInt("volume", 1);
            Preferences.SetInt("hint", 1);
            Preferences.Save();
            File.WriteAllText(folder + "/preferences.json", """{ "Ints": { "score": 2, "volume": 2, "hint": 1, "other": 2 } }""");
            Preferences.SetInt("volume", 3);
            Preferences.Delete("hint");
            Preferences.SetInt("score", Preferences.GetInt("score"));
        }

        using var host = new HeadlessHost(new() { Persistent = folder });
        Assert.Equal((2, 3, 0, 2), (Preferences.GetInt("score"), Preferences.GetInt("volume"), Preferences.GetInt("hint"), Preferences.GetInt("other")));
    }

    [Fact]
    public void An_unwritable_file_makes_Save_throw_but_does_not_block_shutdown()
    {
        using (new HeadlessHost(new() { Persistent = folder + "/gone" }))
        {
            Preferences.SetInt("a", 1);
            Directory.Delete(folder + "/gone");
            File.WriteAllText(folder + "/gone", "");
            Assert.ThrowsAny<IOException>(Preferences.Save);
        }

        new HeadlessHost().Dispose();
    }

    [Fact]
    public void The_device_id_survives_a_restart_and_DeleteAll()
    {
        string id;
        using (new HeadlessHost(new() { Persistent = folder }))
        {
            id = Device.Id;
            Preferences.DeleteAll();
        }

        using (new HeadlessHost(new() { Persistent = folder }))
            Assert.Equal(id, Device.Id);
    }
}
