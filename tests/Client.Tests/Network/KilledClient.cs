using System.Diagnostics;
using BrennAsset;
using Engine.Application;
using Engine.Hosting;
using Engine.Scene;
using Microsoft.Extensions.Time.Testing;
using QUON.Downloader;
using Services.Files;

namespace Client.Tests.Network;

/// <summary>A client in a child process, to be killed mid-download. The child runs the explicit test below.</summary>
public sealed class KilledClient
{
    private const string AddressKey = "QUON_TEST_ADDRESS", FolderKey = "QUON_TEST_FOLDER", WantedKey = "QUON_TEST_WANTED";

    /// <summary>Encodes file names, sizes and hashes for an environment variable.</summary>
    internal static string Describe(IEnumerable<string> names, IReadOnlyDictionary<string, byte[]> files) =>
        string.Join(' ', names.Select(name => $"{name}:{files[name].Length}:{HashUtility.BytesMD5(files[name])}"));

    internal static Process Start(string address, string folder, string wanted)
    {
        string program = Environment.ProcessPath!;
        string[] host = Path.GetFileNameWithoutExtension(program) == "dotnet" ? [typeof(KilledClient).Assembly.Location] : [];
        return Process.Start(new ProcessStartInfo(program, [.. host, "-explicit", "only", "-method", $"{typeof(KilledClient).FullName}.{nameof(Download)}"])
        {
            RedirectStandardOutput = true,
            Environment = { [AddressKey] = address, [FolderKey] = folder, [WantedKey] = wanted },
        })!;
    }

    internal static void AddAll(DownloaderManager manager, string address, string wanted)
    {
        foreach (string[] file in wanted.Split(' ').Select(file => file.Split(':')))
        {
            manager.AddTaskData(address + FileService.PathOf(file[0]), $"{Folders.Persistent}/{file[0]}", file[0], uint.Parse(file[1]), file[2],
                checkHash: false, resume: true, null, null, putFirst: false);
        }

        manager.Ready();
    }

    [Fact(Explicit = true)]
    public void Download()
    {
        // Freeze the timeout: the server stalls, and the kill may come late.
        HttpExchange.Clock = new FakeTimeProvider();
        using var host = new HeadlessHost(new HostSettings { Persistent = Environment.GetEnvironmentVariable(FolderKey) });
        using var manager = DownloaderManager.Create(1);
        AddAll(manager, Environment.GetEnvironmentVariable(AddressKey)!, Environment.GetEnvironmentVariable(WantedKey)!);
        manager.Start(new SceneObject("Owner").Add<Owner>());
        host.StepUntil(() => !manager.IsLoading, realSeconds: 300);
    }

    private sealed class Owner : StageBehaviour;
}
