using ClientController;
using Engine.Application;
using QUON.Common;

namespace Builder;

/// <summary>Writes the JSON files that the client reads first at start-up, into its streaming folder.</summary>
public static class LaunchFiles
{
    private const string Folder = "raw_config";

    /// <summary>Writes launch files that fall back to the shipped version while the version service can't be reached.</summary>
    /// <param name="application">The application's streaming folder.</param>
    /// <param name="version">The version of the content that the client ships with.</param>
    /// <param name="versionService">The URL of the version service.</param>
    /// <param name="contentService">The base URL of the packages.</param>
    public static void Write(string application, string version, string environment, string versionService, string contentService) => Write(
        application,
        new ClientVersion { resVersion = version, cfgVersion = version, protoVersion = "1", env = environment },
        [versionService],
        new UpdateVersion
        {
            resVersion = version,
            confVersion = version,
            protoVersion = "1",
            resDownloadUrl = contentService,
            confDownloadUrl = contentService,
        });

    /// <param name="application">The application's streaming folder.</param>
    /// <param name="client">The versions that the client ships with.</param>
    /// <param name="versionServices">The URLs of the version service.</param>
    /// <param name="fallback">The versions to use while no version service answers.</param>
    public static void Write(string application, ClientVersion client, IEnumerable<string> versionServices, UpdateVersion fallback)
    {
        string folder = Path.Combine(application, Folder);
        Directory.CreateDirectory(folder);
        File.WriteAllText(Path.Combine(folder, "client_version.json"), Json.Write(client, indent: 2));
        File.WriteAllText(Path.Combine(folder, "server_list.json"), Json.Write(new ServerListConfig { DomainList = [.. versionServices] }, indent: 2));
        File.WriteAllText(
            Path.Combine(folder, "update_version.json"), Json.Write(new UpdateVersionResponse { retMsg = "", data = fallback }, JsonStyle.Members, indent: 2));
    }
}
