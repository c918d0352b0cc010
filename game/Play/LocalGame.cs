using System.Diagnostics;
using Builder;
using Content;
using QUON.Common;
using Services;
using Services.Versions;

namespace Play;

/// <summary>Everything that a client needs to play on this machine: the services with the game's content, and the files that come with the program.</summary>
public sealed class LocalGame : IDisposable
{
    private static readonly string program = Path.GetFullPath($"../../../../src/Desktop/{BuiltAs}/Quon.Desktop.dll", AppContext.BaseDirectory);

    private readonly string application;

    /// <summary>Builds what has changed, and starts the services on a free port.</summary>
    /// <param name="content">Keeps what is built for the next time.</param>
    /// <param name="application">Gets the files that the program comes with.</param>
    public LocalGame(string content, string application)
    {
        this.application = application;
        CopyFolder(Path.Combine(Path.GetDirectoryName(program)!, "streaming"), application);
        var game = new GameContent(content);
        Built = [game.Build(Edition.First, application), game.Build(Edition.Second)];
        Services.Files.Folder = game.Server;
        Services.Versions.Releases.AddRange(Built.Select(edition => new Release(edition.Main.Version, edition.Corvo.Version)));
        WriteLaunchFiles();
    }

    public LocalServices Services { get; } = LocalServices.Start();

    /// <summary>The editions of the game, the first one first.</summary>
    public IReadOnlyList<BuildResult> Built { get; }

    /// <summary>Starts the client on this game.</summary>
    /// <param name="data">Where it keeps what it downloads and remembers.</param>
    public Process StartClient(string data, IEnumerable<string> options)
    {
        var start = new ProcessStartInfo("dotnet") { RedirectStandardOutput = true };
        foreach (string argument in (string[])[program, "--data", data, "--set", "Folders.Streaming=" + application, "--set", "Kit.Host=" + Services.Address, .. options])
            start.ArgumentList.Add(argument);
        return Process.Start(start)!;
    }

    public void Dispose() => Services.Dispose();

    // "bin/Debug" or "bin/Release", as this program itself.
    private static string BuiltAs => Path.GetRelativePath(Path.GetFullPath("../..", AppContext.BaseDirectory), AppContext.BaseDirectory);

    private void WriteLaunchFiles() => LaunchFiles.Write(
        application,
        new ClientVersion { appVersion = "1.0.0", resVersion = GameContent.ClientVersion, cfgVersion = GameContent.ClientVersion, protoVersion = "1" },
        [Services.Address + VersionService.Path],
        new UpdateVersion
        {
            resVersion = GameContent.ClientVersion,
            confVersion = GameContent.ClientVersion,
            protoVersion = "1",
            resDownloadUrl = Services.Address,
            confDownloadUrl = Services.Address,
        });

    private static void CopyFolder(string from, string to)
    {
        foreach (string file in Directory.EnumerateFiles(from, "*", SearchOption.AllDirectories))
        {
            string place = Path.Combine(to, Path.GetRelativePath(from, file));
            Directory.CreateDirectory(Path.GetDirectoryName(place)!);
            File.Copy(file, place, overwrite: true);
        }
    }
}
