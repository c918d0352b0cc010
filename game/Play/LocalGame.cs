using System.Diagnostics;
using Builder;
using Content;
using Services;
using Services.Versions;

namespace Play;

/// <summary>Everything that a client needs to play on this machine: the services with the game's content, and the files that come with the program.</summary>
public sealed class LocalGame : IDisposable
{
    // Built like this program: "bin/Debug" or "bin/Release".
    private static readonly string program = Path.GetFullPath($"../../../../src/Desktop/bin/{new DirectoryInfo(AppContext.BaseDirectory).Name}", AppContext.BaseDirectory);

    private readonly string application;

    /// <summary>Starts the services on a free port.</summary>
    /// <param name="application">The folder for the files that come with the program; it tells the client where the services are.</param>
    public LocalGame(GameContent content, string application)
    {
        this.application = application;
        Services.Files.Folder = content.Server;
        Services.Versions.Releases.AddRange([ReleaseOf(content.First), ReleaseOf(content.Second)]);
        CopyFolder(Path.Combine(program, "streaming"), application);
        CopyFolder(content.Application, application);
        LaunchFiles.Write(application, GameContent.ClientVersion, "", Services.Address + VersionService.Path, VersionService.ContentAt(Services.Address));
    }

    public LocalServices Services { get; } = LocalServices.Start();

    /// <summary>How the client is started on this game. Its output ends when also those clients have ended with which it replaced itself.</summary>
    /// <param name="data">Where it keeps what it downloads and remembers.</param>
    public ProcessStartInfo Client(string data, IEnumerable<string> options) => new("dotnet",
    [
        Path.Combine(program, "Quon.Desktop.dll"), "--data", data,
        "--set", "Folders.Streaming=" + application, "--set", "Kit.Host=" + Services.Address, "--set", "Device.Reachability=LocalNetwork", .. options,
    ])
    { RedirectStandardOutput = true };

    public void Dispose() => Services.Dispose();

    private static Release ReleaseOf(BuildResult edition) => new(edition.Main.Version, edition.Corvo.Version);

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
