using System.Security.Cryptography;
using BrennAsset;
using Builder;
using Content;
using Play;
using Services;

namespace EndToEnd;

/// <summary>A simulated player's machine: an installed client, a data folder and local services.</summary>
internal sealed class Machine : IDisposable
{
    // Built once for all tests, and cached between runs.
    private static readonly Lazy<GameContent> content = new(() => new GameContent(Path.GetFullPath("../../../../.local/tested", AppContext.BaseDirectory)));

    private readonly string folder = Directory.CreateTempSubdirectory("quon-machine-").FullName;
    private readonly LocalGame game;
    private int seen;

    // The tests wait on threads of the pool, which the services need too.
    static Machine() => ThreadPool.SetMinThreads(64, 64);

    public Machine()
    {
        game = new LocalGame(Content, Path.Combine(folder, "application"));
    }

    public static GameContent Content => content.Value;

    /// <summary>The first edition's code.</summary>
    public static PackageBundle Code => Content.First.Main.Manifest.BundleList.Single(bundle => bundle.BundleName.Contains("outpost_dll"));

    public LocalServices Services => game.Services;

    /// <summary>Where the client keeps what it downloads.</summary>
    public string Data => Path.Combine(folder, "data");

    /// <summary>The packages' files that clients have asked for since the last call.</summary>
    public string[] Downloads()
    {
        string[] all = [.. Services.Files.Traffic.Calls.Select(call => call.Path)], later = all[seen..];
        seen = all.Length;
        return later;
    }

    /// <summary>Starts the client, which exits as soon as the game or a dialog is shown.</summary>
    public Client Start(params string[] options) => StartToStay(["--shot", Path.Combine(folder, "shot.png"), .. options]);

    /// <summary>Starts the client and leaves it running.</summary>
    public Client StartToStay(params string[] options) => new(game.Client(Data, ["--size", "160x90", .. options]));

    /// <summary>Starts the client in a window that the player can use.</summary>
    public Client StartFor(Player player) => player.Open(game.Client(Data, ["--size", "640x360"]), "Outpost");

    /// <summary>Runs the client and asserts that it reaches the game.</summary>
    public Client Play()
    {
        Client client = Start();
        client.WaitForEnd();
        Assert.True(client.ReachedGame, client.Log);
        return client;
    }

    /// <summary>Publishes the first edition's resources with changes in their manifest.</summary>
    public void PublishChanged(Action<PackageManifest> change, bool notify = false)
    {
        const string version = "1.0.9";
        PackageManifest original = Content.First.Main.Manifest;
        var manifest = new PackageManifest
        {
            FileVersion = original.FileVersion,
            EnableAddressable = original.EnableAddressable,
            OutputNameStyle = original.OutputNameStyle,
            PackageName = original.PackageName,
            AssetList = original.AssetList,
            BundleList = [.. original.BundleList],
        };
        change(manifest);
        ManifestFile.WriteZip(manifest, version, folder);
        string file = ManifestFile.NameOf(manifest.PackageName, version) + ".zip";
        Services.Files.Files["android/Main/" + file] = File.ReadAllBytes(Path.Combine(folder, file));
        Services.Versions.Releases.Add(Services.Versions.Published with { Resources = version });
        Services.Versions.Publish(Services.Versions.Releases.Count - 1, notify);
    }

    /// <summary>Publishes the first edition's resources with another file as the game's code.</summary>
    public void PublishCode(byte[] code, bool notify = false)
    {
        string hash = Convert.ToHexStringLower(MD5.HashData(code));
        Services.Files.Files[$"android/Main/{hash}.bytes"] = code;
        PublishChanged(manifest => manifest.BundleList[manifest.BundleList.IndexOf(Code)] =
            new PackageBundle { BundleName = Code.BundleName, FileHash = hash, FileSize = code.Length, IsRawFile = true }, notify);
    }

    public void Dispose()
    {
        game.Dispose();
        Directory.Delete(folder, recursive: true);
    }
}
