using Engine.Application;
using Engine.Scene;
using QUON.Downloader;
using Services.Files;

namespace Client.Tests.Network;

/// <summary>A download manager with a local server; records the manager's callbacks.</summary>
internal sealed class DownloadRun : IDisposable
{
    public DownloadRun(int workers = 1)
    {
        Owner = new SceneObject("Owner").Add<Idle>();
        Manager = DownloaderManager.Create(workers);
        Manager.OnUpdateEnd = (complete, errorCode) => Ends.Add((complete, errorCode));
    }

    public Online Online { get; } = new();

    public StageBehaviour Owner { get; }

    public DownloaderManager Manager { get; }

    public List<(bool Complete, int Code)> Ends { get; } = [];

    /// <summary>The task callbacks so far, as "a True".</summary>
    public List<string> Results { get; } = [];

    public string SavePathOf(string name) => $"{Folders.Persistent}/{name}";

    public DownloaderTaskData Add(string name, uint size = 0, string? hash = null, bool putFirst = false) =>
        Manager.AddTaskData(Online.Services.Address + FileService.PathOf(name), SavePathOf(name), name, size, hash, checkHash: hash != null, resume: false,
            (arrived, _) => Results.Add($"{name} {arrived}"), null, putFirst);

    public void Begin(string name)
    {
        Add(name);
        Manager.Ready();
        Manager.Start(Owner);
    }

    /// <summary>Steps frames until the run has ended.</summary>
    public List<(bool Complete, int Code)> ToEnd()
    {
        if (!Manager.IsLoading)
            Manager.Start(Owner);
        Online.Until(() => !Manager.IsLoading);
        return Ends;
    }

    public void Dispose()
    {
        Manager.Dispose();
        Online.Dispose();
    }

    private sealed class Idle : StageBehaviour;
}
