using System.IO.Compression;
using System.Text.Json;
using BrennAsset;
using Builder;
using Engine.Hosting;
using QUON.Common;

namespace Client.Tests.Resources;

public sealed class BuilderTests : IDisposable
{
    private const string Assets = "Main/Assets/BrennAssets/";

    private readonly GamePackages packages = new();

    public void Dispose() => packages.Dispose();

    [Fact]
    public void Builds_are_reproducible_and_incremental()
    {
        using var twin = new GamePackages();
        Fill(packages);
        Fill(twin);
        BuildResult first = packages.Build("1.0.0.*");
        Assert.Equal((3, first.Main.Version), (first.Main.Written, twin.Build("1.0.0.*").Main.Version));
        Assert.Equal(Files(packages.Server), Files(twin.Server));

        Assert.Equal((0, first.Main.Version), (packages.Build("1.0.0.*").Main.Written, first.Main.Version));
        BuildResult changed = packages.Add(Assets + "BinaryData/notes.txt", "longer").Build("1.0.0.*");
        Assert.Equal(1, changed.Main.Written);
        Assert.NotEqual(first.Main.Version, changed.Main.Version);
        Assert.True(QUON.Common.Version.Parse("1.0.0") < QUON.Common.Version.Parse(changed.Main.Version));
        // The files of the previous version stay on the server for its clients.
        Assert.Superset(Files(twin.Server).Keys.ToHashSet(), Files(packages.Server).Keys.ToHashSet());

        string moved = packages.Server + "/../moved";
        Directory.Move(packages.Server + "/../work", moved);
        Assert.Equal(0, packages.Build("1.0.0.*", settings => settings with { Work = moved, Server = moved + "/server" }).Main.Written);
    }

    [Fact]
    public void A_published_version_is_never_replaced_by_other_content()
    {
        Fill(packages).Build("1.0.1");
        Dictionary<string, string> published = Files(packages.Server);
        packages.Build("1.0.1");
        Assert.Equal(published, Files(packages.Server));

        // The other package is unchanged, but half an update must not be published either.
        packages.Add("Corvo/Assets/BrennAssets/BinaryData/table.txt", "new");
        string refusal = Assert.Throws<ContentException>(() => packages.Build("1.0.1")).Message;
        Assert.StartsWith("Corvo 1.0.1 is already published in ", refusal);
        Assert.Contains("--version", refusal);
        Assert.Equal(published, Files(packages.Server));
        packages.Build("1.0.2");
        Assert.Superset(published.ToHashSet(), Files(packages.Server).ToHashSet());
    }

    [Fact]
    public void Files_are_written_to_the_paths_that_the_client_requests()
    {
        Fill(packages).Add("Main/bundles.json", $$"""[{ "path": "Assets/BrennAssets/Texture", "alone": false, "builtIn": true, "tags": ["Base"] }]""");
        BuildResult result = packages.Build("2.0", settings => settings with { Environment = "test", NameStyle = 4 });
        PackageBundle textures = result.Main.Manifest.BundleList.Single(bundle => bundle.Tags.SequenceEqual(["Base"]));
        string name = $"main_assets_brennassets_texture_{textures.FileHash}.bundle", server = packages.Server + "/android/test/Main/";
        Assert.Equal(File.ReadAllBytes(server + name), File.ReadAllBytes($"{packages.Streaming}/Main/{name}"));
        Assert.Equal(2, Directory.GetFiles(packages.Streaming + "/Main").Length);
        Assert.True(File.Exists(packages.Streaming + "/Corvo/PackageManifest_Corvo_1.0.0.bytes"));
        using ZipArchive manifest = ZipFile.OpenRead(server + "PackageManifest_Main_2.0.zip");
        Assert.Equal("PackageManifest_Main_2.0.bytes", Assert.Single(manifest.Entries).FullName);
        Assert.Equal((new FileInfo(server + name).Length, EBundleLoadMethod.LoadFromFileOffset), (textures.FileSize, textures.LoadMethod));
    }

    [Fact]
    public void An_address_starts_with_the_resource_type_of_the_folder()
    {
        Fill(packages).Add("Main/Assets/Shared/paper.png", "paper");
        PackageManifest manifest = packages.Build().Main.Manifest;
        Dictionary<string, string> addresses = manifest.AssetList.ToDictionary(asset => asset.AssetPath, asset => asset.Address);
        // The texture's settings file gets the address, not its image file.
        Assert.Equal("Texture_icon", addresses["Assets/BrennAssets/Texture/icon.texture"]);
        Assert.Equal("assets/brennassets/texture/icon.png", addresses["Assets/BrennAssets/Texture/icon.png"]);
        Assert.Equal("BinaryData_notes", addresses["Assets/BrennAssets/BinaryData/notes.txt"]);
        Assert.Equal("assets/shared/paper.png", addresses["Assets/Shared/paper.png"]);

        packages.Add(Assets + "Texture/ICON.jpg", "");
        Assert.Contains("Texture_icon", Assert.Throws<ContentException>(() => packages.Build()).Message);
    }

    [Fact]
    public void An_asset_lists_all_bundles_that_it_needs_and_no_more()
    {
        packages.Add(Assets + "ScriptObject/a/first.data", Card.Source(1, next: "@second.data")).Add(Assets + "ScriptObject/a/alone.data", Card.Source(1))
            .Add(Assets + "ScriptObject/b/second.data", Card.Source(1, next: "@third.data"))
            .Add(Assets + "ScriptObject/c/third.data", Card.Source(1, next: "@second.data", note: "@nowhere.txt"))
            .Add(Assets + "ScriptObject/paint.material", """{ "shader": "Game/Paint" }""")
            .Add(Assets + "AllShader/paint.shader", """{ "name": "Game/Paint", "passes": [{ "vertex": "paint.vert", "fragment": "paint.frag" }] }""")
            .Add(Assets + "AllShader/paint.vert", "").Add(Assets + "AllShader/paint.frag", "");
        BuildResult result = packages.Build();
        Assert.Equal("Assets/BrennAssets/ScriptObject/c/third.data refers to @nowhere.txt, which is not in the package.", Assert.Single(result.Warnings));
        PackageManifest manifest = result.Main.Manifest;
        // b and c refer to each other and are merged.
        Assert.Equal(["b"], Needs("a/first"));
        Assert.Empty(Needs("c/third"));
        Assert.Empty(Needs("a/alone"));
        Assert.Equal(["main_stageshaders"], Needs("paint"));
        Assert.Equal(["a"], HeldBy("b"));

        string[] Needs(string name) => [.. manifest.AssetList.Single(asset => asset.Address == "ScriptObject_" + name).DependIDs.Select(ShortName)];
        string[] HeldBy(string name) =>
            [.. manifest.BundleList.Single(bundle => ShortName(manifest.BundleList.IndexOf(bundle)) == name).ReferenceIDs.Select(ShortName)];
        string ShortName(int id) => manifest.BundleList[id].BundleName.Replace("main_assets_brennassets_scriptobject_", "").Replace(".bundle", "");
    }

    [Theory]
    [InlineData("Texture/tile{0:000}.png")]
    [InlineData("Texture/tile{0:000}.png", "Scene/town.scene")]
    public void Bundles_are_neither_tiny_nor_huge_and_a_new_file_hardly_changes_them(string tile, string? user = null)
    {
        using var packages = new GamePackages { BundlesFolders = false };
        List<string> tiles = [];
        for (int i = 0; i < 400; i++)
            Add(2 * i);
        PackageManifest manifest = packages.Build().Main.Manifest;
        Assert.InRange(manifest.BundleList.Count, 10, 150);
        Assert.InRange(manifest.BundleList.Max(bundle => bundle.FileSize), 0, 8_100_000);
        Add(401);
        Assert.InRange(packages.Build("1.0.1").Main.Written, 1, 3);

        void Add(int number)
        {
            tiles.Add("@Assets/BrennAssets/" + string.Format(tile, number));
            packages.Add(Assets + string.Format(tile, number), new byte[100_000]);
            if (user != null)
                packages.Add(Assets + user, JsonSerializer.Serialize(tiles));
        }
    }

    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void Levels_that_share_props_need_few_downloads_and_a_new_level_changes_hardly_any(int propsOfAnImage)
    {
        using var packages = new GamePackages { BundlesFolders = false };
        for (int i = 0; i < 400; i++)
        {
            int image = i % (400 / propsOfAnImage);
            packages.Add($"{Assets}ModelTemplate/prop{i}.template", $"[\"@{image}.png\"]")
                .Add($"Main/Assets/Props/{image}.png", new byte[80_000 * propsOfAnImage]);
        }

        for (int level = 0; level < 60; level++)
            AddLevel(level);
        Assert.InRange(packages.Build().Main.Manifest.BundleList.Count, 60, 150);
        AddLevel(60);
        Assert.InRange(packages.Build("1.0.1").Main.Written, 1, 5);

        void AddLevel(int number) => packages.Add($"{Assets}Scene/level{number}.scene",
            JsonSerializer.Serialize(Enumerable.Range(7 * number, 20).Select(i => $"@prop{i % 400}.template")));
    }

    [Fact]
    public void Things_that_mix_common_images_share_bundles()
    {
        using var packages = new GamePackages { BundlesFolders = false };
        for (int i = 0; i < 256; i++)
            packages.Add($"{Assets}ModelTemplate/thing{i}.template", $"[\"@{i % 16}.png\", \"@{i / 16}.png\"]");
        for (int i = 0; i < 16; i++)
            packages.Add($"Main/Assets/Common/{i}.png", new byte[600_000]);
        Assert.InRange(packages.Build().Main.Manifest.BundleList.Count, 16, 60);
    }

    [Fact]
    public void Levels_that_each_refer_to_the_next_one_share_bundles()
    {
        using var packages = new GamePackages { BundlesFolders = false };
        for (int i = 0; i < 100; i++)
        {
            packages.Add($"{Assets}Scene/level{i}.scene", $"[\"@level{i}.data\"]")
                .Add($"{Assets}ScriptObject/level{i}.data", Card.Source(i, next: $"@level{i + 1}.data"));
        }

        packages.Add(Assets + "ScriptObject/level100.data", Card.Source(100));
        Assert.InRange(packages.Build().Main.Manifest.BundleList.Count, 1, 5);
    }

    [Fact]
    public void Small_files_that_share_a_large_one_share_bundles_if_their_rules_agree()
    {
        using var packages = new GamePackages { BundlesFolders = false };
        packages.Add("Main/bundles.json", """[{ "path": "Assets/BrennAssets/ScriptObject/shop.data", "builtIn": true }]""")
            .Add(Assets + "ScriptObject/shop.data", Card.Source(1, note: "@shop.png")).Add(Assets + "Material/shop.png", "").Add(Assets + "Texture/sheet.png", new byte[4_000_000]);
        for (int i = 0; i < 100; i++)
            packages.Add($"{Assets}ScriptObject/item{i}.data", Card.Source(i, note: "@sheet.png"));
        BuildResult result = packages.Build();
        Assert.Empty(result.Warnings);
        Assert.Equal(4, result.Main.Manifest.BundleList.Count);
        Assert.Single(Directory.GetFiles(packages.Streaming + "/Main", "*.bundle"));
    }

    [Theory]
    [InlineData("\"alone\": true")]
    [InlineData("\"alone\": false")]
    [InlineData("\"tags\": [\"OnDemand\"]")]
    public void A_rule_for_some_files_does_not_change_those_that_need_them(string rule)
    {
        using var packages = new GamePackages { BundlesFolders = false };
        packages.Add("Main/bundles.json", $$"""[{ "path": "Assets/BrennAssets/ScriptObject/cards", {{rule}} }]""")
            .Add(Assets + "ScriptObject/deck.data", Card.Source(1, next: "@knight.data", note: "@mage.data"));
        foreach (string card in new[] { "knight", "mage" })
            packages.Add($"{Assets}ScriptObject/cards/{card}.data", Card.Source(1, note: $"@{card}.png")).Add($"{Assets}Texture/{card}.png", card);
        BuildResult result = packages.Build();
        Assert.Empty(result.Warnings);
        PackageManifest manifest = result.Main.Manifest;
        Assert.Equal(3, manifest.BundleList.Count);
        PackageBundle deck = manifest.BundleList[manifest.AssetList.Single(asset => asset.Address == "ScriptObject_deck").BundleID];
        Assert.Empty(deck.Tags);
        Assert.Single(manifest.AssetList, asset => manifest.BundleList[asset.BundleID] == deck);
    }

    [Fact]
    public void Configuration_texts_stay_in_the_bundle_by_which_the_client_finds_them()
    {
        using var packages = new GamePackages { BundlesFolders = false };
        packages.Add(Assets + "b_tree/orc.txt", "fight").Add(Assets + "ScriptObject/orc.data", Card.Source(1, note: "@orc.txt"));
        Assert.Equal([BrennAssetDefine.GetBTreeBundleName("Main").ToLowerInvariant(), "main_assets_brennassets_scriptobject_orc_data.bundle"],
            packages.Build().Main.Manifest.BundleList.Select(bundle => bundle.BundleName));
    }

    [Fact]
    public void Equal_raw_files_are_one_bundle_with_the_rules_of_both()
    {
        packages.Add("Main/bundles.json", """[{ "path": "Assets/BrennAssets/BinaryData/b.json", "builtIn": true, "tags": ["Base"] }]""");
        PackageManifest manifest = packages.Add(Assets + "BinaryData/a.txt", "same").Add(Assets + "BinaryData/b.json", "same").Build().Main.Manifest;
        PackageBundle bundle = Assert.Single(manifest.BundleList);
        Assert.Equal(["Base"], bundle.Tags);
        Assert.True(File.Exists($"{packages.Streaming}/Main/{bundle.FileHash}.txt"));
        Assert.Equal((2, 0), (manifest.AssetList.Count, manifest.AssetList[1].BundleID));
    }

    [Fact]
    public void Assemblies_are_listed_in_the_order_of_loading()
    {
        string code = packages.Server + "/../Second.dll", other = packages.Server + "/../First.dll", dotted = packages.Server + "/../Game.Core.dll";
        foreach (string path in new[] { code, other, dotted })
            File.WriteAllText(path, path);
        PackageManifest manifest = packages.Build(change: settings => settings with { Code = [dotted, code, other] }).Main.Manifest;
        Assert.Equal(["BinaryData_first_dll", "BinaryData_gamecore_dll", "BinaryData_second_dll", "BinaryData_vantile_manifest"], manifest.AssetList.Select(asset => asset.Address));
        string list = File.ReadAllText($"{packages.Server}/android/Main/{manifest.BundleList[manifest.AssetList[3].BundleID].FileHash}.json");
        Assert.Equal("""{"VantileVersion":"1","PatchAOTAssemblies":[],"HotUpdateAssemblies":["GameCore","Second","First"],"DHEAssemblies":[]}""", list);
    }

    [Theory]
    [InlineData("logo.png", "logo.png is skipped")]
    [InlineData("Assets/BrennAssets/Texture/logo.png", "Assets is skipped")]
    [InlineData("Main/logo.png", "Main/logo.png is skipped")]
    [InlineData("Main/Texture/logo.png", "Main/Texture/logo.png can't be loaded by name")]
    [InlineData(Assets + "logo.png", Assets + "logo.png can't be loaded by name")]
    [InlineData(Assets + "Textures/logo.png", Assets + "Textures/logo.png can't be loaded by name")]
    public void A_misplaced_file_gives_a_warning_unless_it_is_hidden_or_referenced(string path, string warning)
    {
        packages.Add(".hidden", "").Add("Main/bundles.json", "[]").Add("Main/Assets/Shared/paper.png", "paper");
        packages.Add(Assets + "Texture/sheet.texture", """{ "image": "@paper.png" }""").Add(path, "logo");
        Assert.StartsWith(warning, Assert.Single(packages.Build().Warnings));
    }

    [Fact]
    public void A_game_without_the_startup_template_fails_before_anything_is_published()
    {
        packages.Add(Assets + "PanelTemplate/GameInit_AudioNuvo.template", "{}");
        Assert.Contains("ModelTemplate/GameInit_AudioNuvo.template", Assert.Throws<ContentException>(BuildGame).Message);
        Assert.False(Directory.Exists(packages.Server));
        packages.Add(Assets + "ModelTemplate/GameInit_AudioNuvo.template", "{}");
        BuildGame();

        void BuildGame() => packages.Build(change: settings => settings with { RequiresStartupTemplate = true });
    }

    [Fact]
    public void The_client_can_parse_the_written_launch_files()
    {
        LaunchFiles.Write(packages.Streaming, new ClientVersion { resVersion = "1.0.0" }, ["http://127.0.0.1/version"],
            new UpdateVersion { resVersion = "1.0.1", gateWayHost = ["127.0.0.1"] });
        string folder = packages.Streaming + "/raw_config/";
        Assert.Equal("1.0.0", Engine.Application.Json.Read<ClientVersion>(File.ReadAllText(folder + "client_version.json"))!.resVersion);
        Assert.Equal("http://127.0.0.1/version",
            Engine.Application.Json.Read<ClientController.ServerListConfig>(File.ReadAllText(folder + "server_list.json"))!.GetWebUrl());
        Assert.Equal("1.0.1", GameVersion.ParseUpdateVersionData(File.ReadAllText(folder + "update_version.json")).UpdateVersion!.resVersion);
    }

    [Fact]
    public void A_shipped_client_reports_the_application_version_of_its_settings()
    {
        using var host = new HeadlessHost(new HostSettings { Version = "1.1.0" });
        LaunchFiles.Write(packages.Streaming, "1.0.0", "", "http://127.0.0.1/version", "http://127.0.0.1");
        GameVersion.SetClientVersion(Engine.Application.Json.Read<ClientVersion>(File.ReadAllText(packages.Streaming + "/raw_config/client_version.json"))!);
        Assert.Equal("1.1.0", GameVersion.GetAppVersion());
    }

    public static TheoryData<string, string, string> Mistakes() => new()
    {
        { "PanelTemplate/shop.template", """{ "next": "@guard.model" }""", "refers to @guard.model, which is not in the package; use @guard.template." },
        { "PanelTemplate/shop.template", """{ "next": "@GUARD" }""", "not in the package; use @guard.template." },
        { "Material/stone.material", """{ "shader": "Stage/Lit", "values": { "_MainTex": "@stone.png" } }""", "refers to @stone.png, which is not in the package." },
        { "PanelTemplate/shop.template", """{ "name": "\ud83d" }""", "shop.template has invalid text" },
        { "PanelTemplate/shop.v2.template", "{}", "shop.v2.template is only found with its extension" },
        { "Texture/Texture_dirt.png", "picture", "Texture_dirt.png is only found with its extension" },
        { "ModelTemplate/guard.model", """{ "kind": "whole", "source": "@figure.glb" }""", "guard.model: its source @figure.glb is not a .glb" },
        { "ModelTemplate/troll.gltf", "{}", "troll.gltf can't be loaded: export the model as .glb" },
        { "ModelTemplate/troll.fbx", "FBX", "troll.fbx loads as plain text" },
        { "ModelTemplate/shop.template", """{ "next": "@twin.data" }""",
            "refers to twin.data, but several files have that name. Write @Assets/BrennAssets/ScriptObject/a/twin.data or @" },
        { "AllShader/flat.shader", "[]", "flat.shader has no \"name\"" },
        { "../../bundles.json", """[{ "path": "", "buildIn": true }]""", "'buildIn'" },
        { "../../bundles.json", """[{ "path": "Assets/Missing" }]""", "bundles.json has a rule for Assets/Missing" },
    };

    [Theory]
    [MemberData(nameof(Mistakes))]
    public void A_mistake_gives_one_warning_or_error_that_names_it(string path, string text, string message)
    {
        packages.Add(Assets + "ModelTemplate/guard.template", "{}").Add(Assets + path, text);
        packages.Add(Assets + "ScriptObject/a/twin.data", "{}").Add(Assets + "ScriptObject/b/twin.data", "{}");

        string[] messages;
        try
        {
            messages = [.. packages.Build().Warnings];
        }
        catch (ContentException e)
        {
            messages = [e.Message];
        }

        Assert.Contains(message, Assert.Single(messages));
    }

    [Theory]
    [InlineData("v1.0.1")]
    [InlineData("1.0.*")]
    [InlineData("0.9")]
    public void A_version_that_the_client_would_not_use_is_refused(string version) =>
        Assert.Contains(version, Assert.Throws<ContentException>(() => packages.Build(version)).Message);

    [Theory]
    [InlineData("[null]")]
    [InlineData("""[{ "path": null, "builtIn": true }]""")]
    public void An_empty_rule_is_skipped_or_refused_with_a_message(string rules)
    {
        packages.Add(Assets + "ScriptObject/card.data", Card.Source(1)).Add("Main/bundles.json", rules);

        Exception? refusal = Record.Exception(() => packages.Build());

        Assert.True(refusal is null or ContentException, $"{refusal}");
    }

    [Fact]
    public void The_builder_accepts_a_byte_order_mark()
    {
        const string byteOrderMark = "\uFEFF";
        packages.Add(Assets + "ScriptObject/card.data", byteOrderMark + Card.Source(1));

        Assert.Single(packages.Build().Main.Manifest.AssetList);
    }

    [Fact]
    public void The_builder_ends_with_a_message_when_a_file_can_not_be_read()
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "Needs symbolic links.");
        packages.Add(Assets + "BinaryData/notes.txt", "text").Add("Main/Assets/BrennAssets/ModelTemplate/GameInit_AudioNuvo.template", "{}");
        string root = Path.GetFullPath(packages.Server + "/.."), code = root + "/Game.dll";
        File.WriteAllText(code, "code");
        File.CreateSymbolicLink($"{root}/content/{Assets}BinaryData/loop.txt", "loop.txt");
        string[] arguments = ["--content", root + "/content", "--work", root + "/work", "--code", code];

        object? exitCode = typeof(ContentBuilder).Assembly.EntryPoint!.Invoke(null, [arguments]);

        Assert.Equal(1, exitCode);
    }

    [Fact]
    public void A_json_error_names_the_file_and_counts_its_lines_from_1()
    {
        packages.Add(Assets + "ScriptObject/card.data", "{\n  \"type\": oops\n}");
        Assert.StartsWith("Assets/BrennAssets/ScriptObject/card.data(2) is not valid JSON: 'o' is an invalid start of a value.",
            Assert.Throws<ContentException>(() => packages.Build()).Message);
    }

    private static GamePackages Fill(GamePackages packages) =>
        packages.Add(Assets + "Texture/icon.png", "picture").Add(Assets + "Texture/icon.texture", """{ "image": "@icon.png" }""")
        .Add(Assets + "ScriptObject/hero.data", Card.Source(1, next: "@icon.png")).Add(Assets + "BinaryData/notes.txt", "short");

    private static Dictionary<string, string> Files(string folder) =>
        Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).ToDictionary(path => Path.GetRelativePath(folder, path), HashUtility.FileMD5);
}
