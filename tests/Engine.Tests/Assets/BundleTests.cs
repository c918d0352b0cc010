using System.IO.Compression;
using System.Runtime.CompilerServices;
using System.Text;
using Engine.Application;
using Engine.Assets;
using Engine.Hosting;
using Engine.Scene;

namespace Engine.Tests.Assets;

public sealed class BundleTests
{
    [Fact]
    public void A_bundle_is_a_zip_archive_after_sixteen_zero_bytes()
    {
        using var host = new HeadlessHost();
        string path = Content.Write(Folders.Temporary, "a.bundle", ("Assets/a.txt", "hi"), ("Assets/Sub/b.txt", "there"));
        Assert.Equal(new byte[16], File.ReadAllBytes(path)[..16]);
        using (ZipArchive zip = ZipFile.OpenRead(path))
            Assert.Equal(["Assets/a.txt", "Assets/Sub/b.txt"], zip.Entries.Select(entry => entry.FullName));
        File.Copy(path, path + "2");
        Content.Write(Folders.Temporary, "a.bundle", ("Assets/a.txt", "hi"), ("Assets/Sub/b.txt", "there"));
        Assert.Equal(File.ReadAllBytes(path + "2"), File.ReadAllBytes(path));

        foreach (Bundle? opened in new[] { Bundle.Open(path), Bundle.Open(path, 16), Bundle.Open(File.ReadAllBytes(path)) })
        {
            Bundle bundle = opened!;
            Assert.Equal("hi", bundle.Load<TextAsset>("a.txt")!.Text);
            Assert.Same(bundle.Load<TextAsset>("a.txt"), bundle.Load<TextAsset>("Assets/A.TXT"));
            Assert.Equal("a", bundle.Load<TextAsset>("a.txt")!.Name);
            Assert.Null(bundle.Load<DataObject>("a.txt"));
            Assert.Null(bundle.Load<TextAsset>("c.txt"));
        }

        Assert.Empty(host.Entries);
    }

    [Fact]
    public void Opening_a_missing_or_corrupt_bundle_returns_null()
    {
        using var host = new HeadlessHost();
        string path = Folders.Temporary + "/broken.bundle";
        Assert.Null(Bundle.Open(path));
        Assert.Null(Bundle.OpenAsync(path));
        Assert.Empty(host.Entries);

        var random = new byte[100];
        new Random(1).NextBytes(random);
        File.WriteAllBytes(path, random);
        Assert.Null(Bundle.Open(path));
        Assert.Single(host.Entries);
        Assert.Null(Bundle.Open(random));
        Loading<Bundle> loading = Bundle.OpenAsync(path)!;
        host.WaitUntil(() => loading.IsDone);
        Assert.Null(loading.Result);
        Assert.Contains("broken.bundle", loading.Error);
        Assert.Equal(3, host.Entries.Count);
    }

    [Fact]
    public void A_damaged_entry_logs_one_error_and_the_others_still_load()
    {
        using var host = new HeadlessHost();
        string path = Folders.Temporary + "/a.bundle";
        // Already compressed formats are stored verbatim, so only the checksum reveals the damage.
        Bundle.Write(path, [("song.mp3x.zip", Encoding.UTF8.GetBytes("stored as it is")),
            ("data.data", "{ \"type\": \"Nothing\" }"u8.ToArray()),
            ("good.txt", "good"u8.ToArray())]);
        byte[] file = File.ReadAllBytes(path);
        file[file.AsSpan().IndexOf("stored"u8)] = (byte)'S';
        Bundle bundle = Bundle.Open(file)!;
        Assert.Null(bundle.Load<TextAsset>("song.mp3x.zip"));
        Assert.Null(bundle.Load<TextAsset>("song.mp3x.zip"));
        Assert.Single(host.Entries);
        Assert.Null(bundle.Load<DataObject>("data.data"));
        Assert.Equal(2, host.Entries.Count);

        Loading<EngineObject[]> all = bundle.LoadAllAsync();
        host.WaitUntil(() => all.IsDone);
        Assert.Equal("good", ((TextAsset)Assert.Single(all.Result!)).Text);
        Assert.Equal(2, host.Entries.Count);
    }

    [Theory]
    [InlineData("bear")]
    [InlineData("wolf")]
    public void A_bare_name_means_the_file_beside_the_one_that_refers_to_it(string folder)
    {
        using var host = new HeadlessHost();
        string look = $$"""{ "type": "{{typeof(Everything).FullName}}", "fields": { "File": "@skin.txt" } }""";
        Bundle bundle = Bundle.Open(Content.Write(Folders.Temporary, "a.bundle",
            ("bear/skin.txt", "bear"), ("bear/look.data", look), ("wolf/skin.txt", "wolf"), ("wolf/look.data", look)))!;
        Assert.Equal(folder, bundle.Load<Everything>(folder + "/look.data")!.File.Text);
    }

    [Fact]
    public void References_resolve_across_bundles_and_become_null_on_unload()
    {
        using var host = new HeadlessHost();
        Bundle a = Bundle.Open(Content.Write(Folders.Temporary, "a.bundle",
            ("bank.data", $$"""{ "type": "{{typeof(Everything).FullName}}", "fields": { "File": "@Assets/b.txt", "Other": "@ring.data" } }"""),
            ("ring.data", $$"""{ "type": "{{typeof(Everything).FullName}}", "fields": { "File": "@gone.txt", "Other": "@bank.data" } }""")))!;
        Bundle b = Bundle.Open(Content.Write(Folders.Temporary, "b.bundle", ("Assets/b.txt", "b")))!;

        Everything bank = a.Load<Everything>("bank.data")!;
        Assert.Same(b.Load<TextAsset>("b.txt"), bank.File);
        Assert.Same(bank, bank.Other.Other);
        LogEntry warning = Assert.Single(host.Entries);
        Assert.Equal(LogKind.Warning, warning.Kind);
        Assert.Contains("@gone.txt", warning.Text);

        b.Unload();
        Assert.True(b == null);
        Assert.True(bank.File == null);
        a.Unload(withAssets: false);
        Assert.True(a == null);
        Assert.True(bank != null);
    }

    [Fact]
    public void Async_loads_include_dependencies_and_can_be_cancelled()
    {
        using var host = new HeadlessHost();
        string path = Content.Write(Folders.Temporary, "a.bundle",
            ("bank.data", $$"""{ "type": "{{typeof(Everything).FullName}}", "fields": { "File": "@a.txt" } }"""), ("a.txt", "a"));
        Loading<Bundle> given = Bundle.OpenAsync(path)!;
        given.Dispose();
        Bundle bundle = Bundle.Open(path)!;

        Loading<EngineObject> data = bundle.LoadAsync("bank.data", typeof(Everything)),
            text = bundle.LoadAsync("a.txt"),
            other = bundle.LoadAsync("a.txt", typeof(DataObject));
        Assert.False(data.IsDone);
        host.WaitUntil(() => data.IsDone && text.IsDone && other.IsDone);
        Assert.Equal(1, data.Progress);
        Assert.Same(text.Result, ((Everything)data.Result!).File);
        Assert.Null(other.Result);
        Loading<EngineObject> missing = bundle.LoadAsync("none.txt");
        Assert.True(missing.IsDone);
        Assert.Null(missing.Result);

        EngineObject.DestroyNow(text.Result);
        Assert.NotSame(text.Result, bundle.Load<TextAsset>("a.txt"));
        Loading<EngineObject> late = bundle.LoadAsync("bank.data");
        bundle.Unload();
        host.WaitUntil(() => late.IsDone);
        Assert.Null(late.Result);
        Assert.Empty(host.Entries);
    }

    /// <summary>Loads from bundles that refer to each other, while their continuations open, unload, reopen and cancel.</summary>
    [Fact]
    public void Every_random_load_is_answered_once_and_leaves_no_bundle_open()
    {
        foreach (int seed in Seeds.Many(4))
        {
            var random = new Random(seed);
            using var host = new HeadlessHost();
            string Data(string file, string other) => $$"""{ "type": "{{typeof(Everything).FullName}}", "fields": { "File": "@{{file}}", "Other": "@{{other}}" } }""";
            string scene = $$"""[{ "name": "panel", "components": [{ "type": "{{typeof(Panel).FullName}}", "fields": { "Note": "@a.txt" } }] }]""";
            string[] paths =
            [
                Content.Write(Folders.Temporary, "a.bundle", ("a.txt", "a"), ("a.data", Data("b.txt", "b.data")), ("a.scene", scene)),
                Content.Write(Folders.Temporary, "b.bundle", ("b.txt", "b"), ("b.data", Data("a.txt", "a.data")), ("bad.data", "{")),
                Content.Write(Folders.Temporary, "c.bundle", ("c.data", Data("gone.txt", "c.data"))),
            ];
            string[] names = ["a.txt", "a.data", "b.data", "bad.data", "c.data", "none.txt"];
            var bundles = new List<Bundle>();
            int started = 0, answered = 0;
            bool isCalm = false;
            for (int step = 0; step < 300; step++)
            {
                Act();
                if (random.Next(4) == 0)
                    host.Step();
            }

            isCalm = true;
            host.WaitUntil(() => answered == started);
            bundles.ForEach(static bundle => bundle.Unload());
            host.Step(frames: 3);
            Assert.Equal(started, answered);
            Assert.Empty(Module<AssetStore>.Current.Bundles);
            Assert.DoesNotContain(host.Entries, static entry => entry.Kind == LogKind.Exception && entry.Text != "FormatException: wild");

            void Act()
            {
                if (isCalm)
                    return;
                Bundle? bundle = bundles.Count > 0 ? bundles[random.Next(bundles.Count)] : null;
                switch (random.Next(11))
                {
                    case < 2 when bundles.Count < 4 && Bundle.Open(paths[random.Next(3)]) is { } opened:
                        bundles.Add(opened);
                        break;
                    case 2:
                        Await(Bundle.OpenAsync(paths[random.Next(3)])!, bundles.Add).Forget();
                        break;
                    case < 6 when bundle != null:
                        Await(bundle.LoadAsync(names[random.Next(6)]), _ => { }).Forget();
                        break;
                    case 6 when bundle != null:
                        Await(bundle.LoadAllAsync(), _ => { }).Forget();
                        break;
                    case 7 when bundle != null:
                        bundles.Remove(bundle);
                        bundle.Unload(withAssets: random.Next(2) == 0);
                        break;
                    case 8 when bundle != null:
                        bundle.Load<DataObject>(names[random.Next(6)]);
                        break;
                    case 9:
                        Await(Scenes.Load("a"), _ => { }).Forget();
                        break;
                }
            }

            async Task Await<T>(Loading<T> loading, Action<T> keep)
            {
                started++;
                if (random.Next(5) == 0)
                    loading.Dispose();
                await loading.Task;
                answered++;
                if (loading.Result is { } result)
                    keep(result);
                Act();
                if (!isCalm && random.Next(10) == 0)
                    throw new FormatException("wild");
            }
        }
    }

    [Fact]
    public void An_unloaded_bundle_does_not_keep_its_assets_alive()
    {
        using var host = new HeadlessHost();
        string path = Content.Write(Folders.Temporary, "a.bundle", ("a.txt", "hi"));
        WeakReference loaded = LoadAndClose();
        GC.Collect();
        Assert.False(loaded.IsAlive);

        // A separate method, so that no local variable of the test keeps the asset alive.
        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference LoadAndClose()
        {
            Bundle bundle = Bundle.Open(path)!;
            Loading<EngineObject> loading = bundle.LoadAsync("a.txt");
            host.WaitUntil(() => loading.IsDone);
            var asset = new WeakReference(loading.Result);
            bundle.Unload();
            host.Step();
            return asset;
        }
    }

    [Fact]
    public void Built_in_resources_are_named_without_extension()
    {
        string program = Directory.CreateTempSubdirectory("quon-").FullName;
        try
        {
            Directory.CreateDirectory(program + "/resources/versions");
            File.WriteAllText(program + "/resources/versions/mail.txt", "1.2");
            File.WriteAllText(program + "/resources/versions/mail.data",
                $$"""{ "type": "{{typeof(Everything).FullName}}", "fields": { "File": "!versions/mail" } }""");
            using var host = new HeadlessHost(new() { Program = program });
            TextAsset mail = BuiltIn.Load<TextAsset>("versions/mail")!;
            Assert.Equal("1.2", mail.Text);
            Assert.Same(mail, BuiltIn.Load<Everything>("versions/mail")!.File);
            Assert.NotSame(mail, Assert.Single(BuiltIn.LoadAll<TextAsset>("versions")));
            Assert.Null(BuiltIn.Load<TextAsset>("versions/none"));
            Assert.Empty(BuiltIn.LoadAll<TextAsset>("none"));
            Assert.Empty(host.Entries);
        }
        finally
        {
            Directory.Delete(program, recursive: true);
        }
    }
}
