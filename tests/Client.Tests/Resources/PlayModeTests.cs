using System.Runtime.CompilerServices;
using BrennAsset;
using Engine.Hosting;
using QUON.Resource;
using varn;

namespace Client.Tests.Resources;

/// <summary>The play modes that the client itself doesn't use: offline, web and editor.</summary>
public sealed class PlayModeTests : IDisposable
{
    private const string Assets = "Main/Assets/BrennAssets/";

    private readonly GamePackages packages = new();

    public void Dispose() => packages.Dispose();

    [Fact]
    public void The_offline_mode_loads_only_built_in_content()
    {
        using HeadlessHost host = Open();
        ResourcePackage main = Start(host, new OfflinePlayModeParameters { QueryServices = new GameQueryServices() });
        Assert.Equal(1, main.LoadAssetSync("hero", ResourceType.ScriptObject, null)!.GetAsset<Card>()!.Value);
        Assert.Equal("notes", main.LoadRawFileSync("notes", null)!.GetRawFileText());
        Assert.Empty(main.GetDownloadListByTagsAndFilterTags(null, null, needFilter: false));
        AsyncOperationBase update = main.UpdatePackageManifestAsync("2.0");
        Until(host, () => update.IsDone);
        Assert.Equal((EOperationStatus.Succeed, "1.0.0"), (update.Status, main.GetManifest()!.PackageVersion));
        Assert.Throws<InvalidOperationException>(() => main.LoadAssetSync("absent/hero", ResourceType.ScriptObject, null));
    }

    [Fact]
    public void The_web_mode_loads_everything_asynchronously()
    {
        // The newer version's manifest is missing, so the package falls back to the built-in version.
        packages.Version = "1.0.1";
        using HeadlessHost host = Open();
        ResourcePackage main = Start(host, new WebGLPlayModeParameters { QueryServices = new GameQueryServices() });
        Assert.Equal("1.0.0", main.GetManifest()!.PackageVersion);
        AssetRequest hero = main.LoadAssetSync("hero", ResourceType.ScriptObject, null)!;
        SceneAssetRequest scene = main.LoadSceneSync("Harbour")!;
        RawFileRequest notes = main.LoadRawFileAsync("notes", null)!;
        Assert.Equal((false, false, false), (hero.isDone, scene.isDone, notes.isDone));
        Until(host, () => hero.isDone && scene.isDone && notes.isDone);
        Assert.Equal((1, false, "notes"), (hero.GetAsset<Card>()!.Value, scene.isError, System.Text.Encoding.UTF8.GetString(notes.GetRawFileData()!)));
        Assert.Throws<NotSupportedException>(() => main.LoadRawFileSync("absent/notes", null));
    }

    [Fact]
    public void The_simulate_mode_is_refused_outside_the_editor()
    {
        using HeadlessHost host = Open();
        BrennAssets.Initialize();
        ResourcePackage main = BrennAssets.CreatePackage("Main");
        Assert.Equal("Editor simulate mode only support stage editor.",
            Assert.Throws<NotSupportedException>(() => main.InitializeAsync(new EditorSimulateModeParameters { SimulateManifestFilePath = "a" })).Message);
        Assert.Equal("Package initialize not completed !", Assert.Throws<InvalidOperationException>(main.DebugCheckInitialize).Message);
    }

    private static void Until(HeadlessHost host, Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string text = "") => host.WaitUntil(
        () =>
        {
            BrennAssets.Update();
            return condition();
        },
        text: text);

    private static ResourcePackage Start(HeadlessHost host, InitializeParameters parameters)
    {
        BrennAssets.Initialize();
        ResourcePackage main = BrennAssets.CreatePackage("Main");
        parameters.DecryptionServices = new DecryptionServices();
        AsyncOperationBase operation = main.InitializeAsync(parameters)!;
        Until(host, () => operation.IsDone);
        Assert.Equal(("", EOperationStatus.Succeed), (operation.Error, main.InitializeStatus));
        return main;
    }

    private HeadlessHost Open()
    {
        packages.Add(Assets + "ScriptObject/hero.data", Card.Source(1)).Add(Assets + "ScriptObject/absent/hero.data", Card.Source(2))
            .Add(Assets + "Scene/Harbour.scene", "[]").Add(Assets + "BinaryData/notes.txt", "notes").Add(Assets + "BinaryData/absent/notes.txt", "others")
            .Add("Main/bundles.json", """[{ "path": "", "builtIn": true }, { "path": "Assets/BrennAssets/ScriptObject/absent", "builtIn": false }]""").Build();
        return packages.Open();
    }
}
