using System.Diagnostics;
using Builder;
using Content;
using Services;
using Services.Versions;

namespace Play;

/// <summary>The local services with the game's content, and a streaming folder that points a client to them.</summary>
public sealed class LocalGame : IDisposable
{
    // The client's output folder, in this program's own configuration.
    private static readonly string program =
        Path.GetFullPath($"../../../../src/Desktop/bin/{new DirectoryInfo(AppContext.BaseDirectory).Name}", AppContext.BaseDirectory);

    private readonly string application;

    /// <summary>Starts the services on a free port.</summary>
    /// <param name="application">The streaming folder to fill; its launch files get the services' URL.</param>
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

    /// <summary>The command that starts the client. Its output stays open until any restarted client has ended too.</summary>
    /// <param name="data">The client's folder for downloads and preferences.</param>
    public ProcessStartInfo Client(string data, IEnumerable<string> options) => new("dotnet",
    [
        Path.Combine(program, "Quon.Desktop.dll"), "--data", data,
        "--set", "Folders.Streaming=" + application, "--set", "Kit.Host=" + Services.Address, "--set", "Device.Reachability=LocalNetwork",
        "--set", "Window.Title=Outpost", .. options,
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
