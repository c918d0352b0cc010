using System.Text;
using Builder;
using Engine.Hosting;
using Engine.Native;
using QUON.Common;
using varn;

namespace Client.Tests.Resources;

/// <summary>A fixture with source content, the packages built from it, and a client that starts with them.</summary>
internal sealed class GamePackages : IDisposable
{
    private readonly string root = Directory.CreateTempSubdirectory("quon-packages-").FullName.Replace('\\', '/');

    public string Server => root + "/server";

    public string Streaming => root + "/streaming";

    public string Persistent => root + "/persistent";

    /// <summary>The content server's URL.</summary>
    public string Address { get; set; } = "http://127.0.0.1:1";

    /// <summary>The resource version that the client should update to.</summary>
    public string Version { get; set; } = "1.0.0";

    /// <summary>The calls to the native plugin, in order.</summary>
    public List<string> PluginCalls { get; } = [];

    /// <summary>Replaces the plugin's file copy.</summary>
    public Action<string, string>? Copy { get; set; }

    /// <summary>Whether each folder is one bundle, whatever its size, so that tests can name it. Set it before the first call of <see cref="Add(string, string)"/>.</summary>
    public bool BundlesFolders { get; init; } = true;

    public GamePackages Add(string path, string text) => Add(path, Encoding.UTF8.GetBytes(text));

    /// <summary>Adds a file of the source content; the path begins with the package.</summary>
    public GamePackages Add(string path, byte[] content)
    {
        string file = $"{root}/content/{path}";
        if (BundlesFolders && path.EndsWith("/" + BundleRule.FileName))
            content = [.. Encoding.UTF8.GetBytes("""[{ "path": "", "alone": false },"""), .. content.AsSpan(content.IndexOf((byte)'[') + 1)];
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllBytes(file, content);
        return this;
    }

    public BuildResult Build(string version = "1.0.0", Func<BuildSettings, BuildSettings>? change = null)
    {
        Directory.CreateDirectory(root + "/content");
        foreach (string package in new[] { "Main", "Corvo" })
        {
            if (!File.Exists($"{root}/content/{package}/{BundleRule.FileName}"))
                Add($"{package}/{BundleRule.FileName}", "[]");
        }

        var settings = new BuildSettings { Content = root + "/content", Work = root + "/work", Server = Server, Application = Streaming, Version = version };
        return ContentBuilder.Build(change?.Invoke(settings) ?? settings);
    }

    /// <summary>Creates a host with the client installed; its packages are not initialized yet.</summary>
    public HeadlessHost Open(bool drawing = false)
    {
        Directory.CreateDirectory(Persistent);
        var host = new HeadlessHost(new HostSettings { Streaming = Streaming, Persistent = Persistent }, drawing);
        NativeSide.Register(PluginTool.PluginName, () => new Plugin(this));
        GameVersion.SetClientVersion(new ClientVersion { resVersion = "1.0.0", cfgVersion = "1.0.0" });
        GameVersion.SetUpdateVersion(new UpdateVersion { resVersion = Version, confVersion = "1.0.0", resDownloadUrl = Address, confDownloadUrl = Address },
            GameVersion.EUpdateVersionFrom.REMOTE);
        return host;
    }

    /// <summary>Creates a host and initializes both packages.</summary>
    public HeadlessHost Start(bool drawing = false)
    {
        HeadlessHost host = Open(drawing);
        bool started = false;
        ResourceCore.GetInstance().Initialize(() => started = true);
        host.WaitUntil(() => started);
        Assert.Equal(BrennAsset.EOperationStatus.Succeed, ResourceCore.GetInstance().MainPackage.InitializeStatus);
        return host;
    }

    public void Dispose() => Directory.Delete(root, recursive: true);

    private sealed class Plugin(GamePackages packages)
    {
        public bool Init() => true;

        public bool FileExist(string path)
        {
            packages.PluginCalls.Add("exists " + path);
            return File.Exists($"{packages.Streaming}/{path}");
        }

        public void CopyAFile(string source, string target)
        {
            packages.PluginCalls.Add("copy " + source);
            if (packages.Copy is { } copy)
                copy(source, target);
            else
                File.Copy($"{packages.Streaming}/{source}", target);
        }
    }
}
