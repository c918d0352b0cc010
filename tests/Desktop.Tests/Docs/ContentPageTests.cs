/*
 * Keeps the examples of the documentation page content.md working. BuildExamples writes the page's
 * named code blocks and a few generated binary files into a game package and builds it. The main
 * test then starts a host on the result, loads the built assets one at a time, opens the scene and
 * looks at the drawn picture. A second test compares the page's data class with the compiled one.
 */
using BrennAsset;
using Builder;
using Client.Tests.Resources;
using Content.Figure;
using Content.Sounds;
using Engine.Application;
using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Maths;
using Engine.Scene;
using MyGame;
using QUON.Resource;
using varn;

namespace Desktop.Tests.Docs;

public sealed class ContentPageTests : IDisposable
{
    private const string Assets = "Main/Assets/BrennAssets/";

    private readonly DocPage page = new("content.md");
    private readonly GamePackages packages = new();

    public void Dispose() => packages.Dispose();

    [Fact]
    public void Every_example_builds_and_loads_without_a_warning()
    {
        PackageManifest manifest = BuildExamples();
        // The program loads these at its start; content can name only classes of loaded assemblies.
        GC.KeepAlive(new[] { typeof(GAS.Runtime.CueVFX), typeof(Tovin.NuvoAudio.Data.AudioAsset) });
        using HeadlessHost host = packages.Start(drawing: true);
        host.Resize(64, 64);
        // Scenes need their own loading call, which follows after the loop; .bytes files are left
        // out.
        foreach (PackageAsset asset in manifest.AssetList.Where(asset => Path.GetExtension(asset.AssetPath) is not (".scene" or ".bytes")))
        {
            // The kind comes from the address prefix, the enum name plus an underscore. Without a
            // match, FirstOrDefault gives the enum's zero value.
            ResourceType kind = Enum.GetValues<ResourceType>().FirstOrDefault(kind => asset.Address.StartsWith($"{kind}_"));
            AssetRequest? request = AssetsManager.LoadAssetSync(asset.Address, kind);
            EngineObject? loaded = request?.asset;
            Assert.True(loaded != null, $"{asset.AssetPath} doesn't load: {string.Join('\n', host.Entries.TakeLast(3).Select(entry => entry.Text))}");
            (loaded as ShaderWarmUp)?.WarmUp();
            // Closes the bundles too: the next asset must find all that it needs by its own references.
            request!.Release();
            BrennAsset.BrennAssets.GetDefaultPackage()!.GetAssetSystemImpl()!.ForceUnloadAllAssets();
        }

        // Goes through a reference: the item's icon must resolve to the sprite in its own asset.
        Assert.Equal("sword", AssetsManager.LoadAssetSync("items/sword", ResourceType.ScriptObject)!.GetAsset<Item>()!.Icon!.Name);
        SceneAssetRequest scene = AssetsManager.LoadSceneAsync("arena")!;
        // The scene's asset must be loaded before Scenes.Load can open it by name, and the change
        // of scene needs a wait of its own.
        host.WaitUntil(() => scene.isDone);
        Scenes.Load("arena");
        host.WaitUntil(() => Scenes.Current == "arena");
        host.Step();
        // Covers the whole run, so a warning from any asset above or from drawing the scene fails
        // here.
        Assert.Empty(host.Entries.Where(entry => entry.Kind != LogKind.Info).Select(entry => entry.Text));
        // One pure red pixel is the proof that the scene was really drawn.
        Assert.Contains(new Color32(255, 0, 0, 255), host.Picture().Read());
    }

    /// <summary>
    /// Compares only the end of Item.cs, because the page may leave out the lines before its block.
    /// Change the class and the page together.
    /// </summary>
    [Fact]
    public void The_data_class_on_the_page_is_the_one_that_the_examples_load() => Assert.EndsWith(
        page.Blocks.Single(block => block.Text.Contains("class Item")).Text,
        File.ReadAllText(Path.Combine(DocPage.Repository, "tests/Desktop.Tests/Docs/Item.cs")));

    private PackageManifest BuildExamples()
    {
        // A json or glsl block without a file name would be skipped silently by the loop below.
        Assert.DoesNotContain(page.Blocks, block => block is { Language: "json" or "glsl", File: null });
        // The bundle rules belong at the package root, everything else in the asset folder.
        foreach (CodeBlock block in page.Blocks.Where(block => block.File != null))
            packages.Add((block.File == BundleRule.FileName ? "Main/" : Assets) + block.File, block.Text);
        // A text page can't contain binary files, so the images, sound and model that the examples
        // refer to are supplied here.
        byte[] image = File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "resources/icon.png"));
        packages.Add(Assets + "Texture/stone.png", image).Add(Assets + "UIAtlas/icons.png", image);
        packages.Add(Assets + "BinaryData/world/near.bytes", "trees");
        packages.Add(Assets + "Audio/chime.wav", SoundFile.Chime()).Add("Main/Assets/Models/hero.glb", FigureFile.Make());
        BuildResult result = packages.Build();
        Assert.Empty(result.Warnings);
        // Ship every bundle with the client, so that the test needs no server.
        foreach (string file in Directory.EnumerateFiles(packages.Server + "/android/Main"))
            File.Copy(file, $"{packages.Streaming}/Main/{Path.GetFileName(file)}", overwrite: true);
        return result.Main.Manifest;
    }
}
