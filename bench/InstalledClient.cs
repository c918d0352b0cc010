using BrennAsset;
using Builder;
using Engine.Hosting;
using Engine.Native;
using QUON.Common;
using varn;

namespace Bench;

/// <summary>A headless client whose packages are built from the given source files and started.</summary>
internal sealed class InstalledClient : IDisposable
{
    private const string Version = "1.0.0";
    private const string Unreachable = "http://127.0.0.1:1";

    private readonly string root = Directory.CreateTempSubdirectory("quon-bench-").FullName.Replace('\\', '/');

    /// <param name="files">The source files. Each path starts with the package name.</param>
    /// <param name="drawing">Whether the frames are drawn offscreen.</param>
    /// <param name="values">The client's settings.</param>
    public InstalledClient(IEnumerable<(string Path, byte[] Content)> files, bool drawing = false, IReadOnlyDictionary<string, string>? values = null)
    {
        foreach (var (path, content) in files)
        {
            Directory.CreateDirectory(Path.GetDirectoryName($"{root}/content/{path}")!);
            File.WriteAllBytes($"{root}/content/{path}", content);
        }

        ContentBuilder.Build(new BuildSettings { Content = root + "/content", Work = root + "/work", Application = root + "/streaming", Version = Version });
        Directory.CreateDirectory(root + "/persistent");
        Host = new HeadlessHost(new HostSettings { Streaming = root + "/streaming", Persistent = root + "/persistent", Values = values }, drawing);
        NativeSide.Register(PluginTool.PluginName, () => new Plugin(root + "/streaming/"));
        GameVersion.SetClientVersion(new ClientVersion { resVersion = Version, cfgVersion = Version });
        GameVersion.SetUpdateVersion(
            new UpdateVersion { resVersion = Version, confVersion = Version, resDownloadUrl = Unreachable, confDownloadUrl = Unreachable },
            GameVersion.EUpdateVersionFrom.REMOTE);
        bool isStarted = false;
        ResourceCore.GetInstance().Initialize(() => isStarted = true);
        WaitUntil(() => isStarted);
    }

    public HeadlessHost Host { get; }

    public void WaitUntil(Func<bool> condition)
    {
        if (!Host.StepUntil(condition, 60))
            throw new TimeoutException($"The benchmark's set-up did not finish. Last log entry: {Host.Entries.LastOrDefault()?.Text}");
    }

    /// <summary>Adds bundles to the main package that only the server has. It can't be reached.</summary>
    public static void AddMissingBundles(int count)
    {
        PackageManifest manifest = ResourceCore.GetInstance().MainPackage.GetManifest()!;
        for (int i = 0; i < count; i++)
        {
            var bundle = new PackageBundle { BundleName = $"main_{i}.bundle", FileHash = HashUtility.StringMD5($"{i}"), FileSize = 1000 };
            bundle.ParseBundle("Main", manifest.OutputNameStyle);
            manifest.BundleList.Add(bundle);
        }
    }

    public void Dispose()
    {
        Host.Dispose();
        Directory.Delete(root, recursive: true);
    }

    private sealed class Plugin(string streaming)
    {
        public bool Init() => true;

        public bool FileExist(string path) => File.Exists(streaming + path);
    }
}
