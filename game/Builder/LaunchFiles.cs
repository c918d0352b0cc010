using ClientController;
using Engine.Application;
using QUON.Common;

namespace Builder;

/// <summary>Writes what the client reads first, beside the packages in the application's folder.</summary>
public static class LaunchFiles
{
    private const string Folder = "raw_config";

    /// <summary>Writes them for an application that runs as it was delivered while no service answers.</summary>
    /// <param name="application">The application's streaming folder.</param>
    /// <param name="version">The version that it comes with.</param>
    /// <param name="versionService">The address that tells which version holds.</param>
    /// <param name="contentService">The address below which the packages are.</param>
    public static void Write(string application, string version, string environment, string versionService, string contentService) => Write(
        application,
        new ClientVersion { appVersion = version, resVersion = version, cfgVersion = version, protoVersion = "1", env = environment },
        [versionService],
        new UpdateVersion { resVersion = version, confVersion = version, protoVersion = "1", resDownloadUrl = contentService, confDownloadUrl = contentService });

    /// <param name="application">The application's streaming folder.</param>
    /// <param name="client">The versions that it comes with.</param>
    /// <param name="versionServices">The addresses of the version service.</param>
    /// <param name="fallback">What holds while no version service answers.</param>
    public static void Write(string application, ClientVersion client, IEnumerable<string> versionServices, UpdateVersion fallback)
    {
        string folder = Path.Combine(application, Folder);
        Directory.CreateDirectory(folder);
        File.WriteAllText(Path.Combine(folder, "client_version.json"), Json.Write(client, indent: 2));
        File.WriteAllText(Path.Combine(folder, "server_list.json"), Json.Write(new ServerListConfig { DomainList = [.. versionServices] }, indent: 2));
        File.WriteAllText(Path.Combine(folder, "update_version.json"), Json.Write(new UpdateVersionResponse { retMsg = "", data = fallback }, JsonStyle.Members, indent: 2));
    }
}
