using Engine.Application;
using Engine.Scene;
using QUON.Downloader;
using Services.Files;

namespace Client.Tests.Network;

public sealed class DownloadManagerTests
{
    [Fact]
    public void A_run_ends_once_with_every_file_in_place()
    {
        using var run = new DownloadRun(workers: 4);
        File.WriteAllText(run.SavePathOf("there"), "as it is");
        int size = 0;
        foreach (string name in (string[])["a", "b", "c", "d", "e", "there"])
        {
            run.Online.Services.Files.Files[name] = new byte[size += 1000];
            run.Add(name, (uint)size);
        }

        Assert.Equal(["there True"], run.Results);
        var progress = new List<long>();
        run.Manager.OnUpdateProgress = () => progress.Add(run.Manager.GetShowDownSize());
        run.Manager.OnLoadFileSuccess = task => run.Results.Add(Path.GetFileName(task.saveFilePath));
        run.Manager.SetOffset(2, 500);
        run.Manager.Ready();
        Assert.Equal((7u, 15_500L, 2u), (run.Manager.GetTotalDownCount(), run.Manager.GetTotalDownSize(), run.Manager.GetCurLoadCount()));
        Assert.Equal([(true, 0)], run.ToEnd());

        Assert.Equal((7u, 15_500L), (run.Manager.GetCurLoadCount(), run.Manager.GetShowDownSize()));
        Assert.Equal(["a", "a True", "b", "b True", "c", "c True", "d", "d True", "e", "e True", "there True"], run.Results.Order(StringComparer.Ordinal));
        Assert.Equal(progress.Order(), progress);
        Assert.Equal(15_500, progress[^1]);
        Assert.Equal("as it is", File.ReadAllText(run.SavePathOf("there")));
        Assert.False(run.Manager.IsLoading);

        run.Manager.Start(run.Owner);
        Assert.Equal([(true, 0), (true, 0)], run.Ends);
    }

    [Fact]
    public void The_first_file_that_runs_out_of_retries_ends_the_run()
    {
        using var run = new DownloadRun();
        run.Online.Services.Files.Files["good"] = run.Online.Services.Files.Files["later"] = [1];
        run.Manager.SetRetryRepeat(true);
        run.Add("good");
        run.Add("missing");
        run.Add("later");
        run.Manager.Ready();
        Assert.Equal([(false, -30005)], run.ToEnd());
        Assert.Equal(["good True", "missing False", "later False"], run.Results);
        Assert.Null(run.Manager.GetDownTaskDataBySavePath(run.SavePathOf("missing")));
        Assert.Contains("下载失败 1", run.Online.WarningsAndErrors);
    }

    [Fact]
    public void An_offline_run_fails_and_can_be_restarted_from_its_callback()
    {
        using var run = new DownloadRun();
        run.Online.Services.Files.Files["a"] = [1];
        run.Online.Host.Reachability = Reachability.None;
        run.Manager.OnUpdateEnd += (_, _) =>
        {
            if (run.Ends.Count < 3)
                run.Begin("a");
        };
        run.Begin("a");
        run.Online.Until(() => run.Ends.Count == 3);
        Assert.Equal([(false, -22512), (false, -22512), (false, -22512)], run.Ends);
        Assert.False(run.Manager.IsLoading);

        run.Online.Host.Reachability = Reachability.LocalNetwork;
        run.Begin("a");
        run.Online.Until(() => run.Ends.Count == 4);
        Assert.Equal((true, 0), run.Ends[3]);
    }

    [Fact]
    public void Queued_files_can_be_reordered()
    {
        using var run = new DownloadRun();
        foreach (string name in (string[])["a", "b", "c", "d", "e"])
            run.Online.Services.Files.Files[name] = [1];
        run.Add("a");
        DownloaderTaskData b = run.Add("b");
        run.Add("c");
        run.Add("d", putFirst: true);
        run.Add("c", putFirst: true);
        run.Manager.SetFirstDownload(b);
        run.Manager.SetFirstDownload(b);
        run.Manager.SetFirstDownload(null);
        run.Manager.Ready();
        run.Manager.Start(run.Owner);
        run.Add("e");
        Assert.Equal(5u, run.Manager.GetTotalDownCount());
        Assert.Equal([(true, 0)], run.ToEnd());
        Assert.Equal(["b True", "c True", "d True", "a True", "e True"], run.Results);
    }

    [Fact]
    public void A_file_that_vanishes_during_the_run_is_fetched_again_when_it_is_asked_for()
    {
        using var run = new DownloadRun();
        run.Online.Services.Files.Files["a"] = run.Online.Services.Files.Files["b"] = [1];
        run.Add("a", 1);
        run.Add("b", 1);
        run.Manager.Ready();
        run.Manager.OnLoadFileSuccess = task =>
        {
            if (!task.saveFilePath.EndsWith('b') || run.Results.Count > 1)
                return;
            File.Delete(run.SavePathOf("a"));
            run.Add("a", 1);
        };
        Assert.Equal([(true, 0)], run.ToEnd());
        Assert.Equal(["a True", "b True", "a True"], run.Results);
        Assert.Equal((3u, 3L), (run.Manager.GetCurLoadCount(), run.Manager.GetShowDownSize()));
    }

    [Fact]
    public void Start_during_the_last_download_does_not_end_the_run()
    {
        using var run = new DownloadRun();
        run.Online.Services.Files.Files["a"] = [1];
        run.Online.Services.Files.Traffic.Hold();
        run.Begin("a");
        run.Online.Until(() => run.Online.Services.Files.Traffic.Calls.Count == 1);
        run.Manager.Start(run.Owner);
        Assert.Empty(run.Ends);
        run.Online.Services.Files.Traffic.Release();
        Assert.Equal([(true, 0)], run.ToEnd());
        Assert.Equal(["a True"], run.Results);
    }

    [Fact]
    public void A_pause_finishes_running_downloads_and_starts_no_new_ones()
    {
        using var run = new DownloadRun();
        run.Online.Services.Files.Files["a"] = run.Online.Services.Files.Files["b"] = [1];
        run.Add("a");
        run.Add("b");
        run.Manager.Ready();
        run.Manager.Start(run.Owner);
        run.Online.Services.Files.Traffic.Hold();
        run.Online.Until(() => run.Online.Services.Files.Traffic.Calls.Count == 1);
        run.Manager.PauseDownload();
        run.Online.Services.Files.Traffic.Release();
        run.Online.Until(() => run.Results.Count == 1);
        run.Online.Host.Step(frames: 20);
        Assert.Single(run.Online.Services.Files.Traffic.Calls);
        run.Manager.ResumeDownload();
        Assert.Equal([(true, 0)], run.ToEnd());
    }

    [Fact]
    public void Stop_fails_each_task_once_without_OnUpdateEnd()
    {
        using var run = new DownloadRun();
        run.Online.Services.Files.Traffic.Hold();
        run.Add("a").onLoadCallBackEx = (_, _) => throw new InvalidOperationException("not now");
        run.Add("b");
        DownloaderTaskData replaced = run.Add("c");
        Assert.Same(replaced, run.Add("c"));
        run.Manager.Ready();
        run.Manager.Start(run.Owner);
        run.Online.Until(() => run.Online.Services.Files.Traffic.Calls.Count == 1);
        run.Manager.Stop(true);
        Assert.Equal(["a False", "b False", "c False"], run.Results);
        run.Online.Services.Files.Traffic.Release();
        run.Online.Host.Step(frames: 5);
        Assert.Empty(run.Ends);
        Assert.Equal(3, run.Results.Count);
        Assert.Equal(["InvalidOperationException: not now"], run.Online.WarningsAndErrors);
    }

    [Fact]
    public void The_speed_is_the_progress_over_the_elapsed_time()
    {
        using var run = new DownloadRun();
        run.Online.Services.Files.Files["a"] = new byte[100_000];
        run.Online.Services.Files.Fault = _ => new FileFault { StallAfter = 50_000 };
        run.Manager.computeDownloadSpeed = true;
        float start = Time.UnscaledNow, bytes = 0;
        run.Manager.OnUpdateProgress = () => bytes = run.Manager.GetDownloadSpeed() * (Time.UnscaledNow - start);
        run.Begin("a");
        run.Online.Until(() => run.Manager.GetShowDownSize() == 50_000, frame: 0);
        run.Online.Host.Step(0.1f, frames: 5);
        Assert.InRange(bytes, 49_000, 51_000);
        run.Online.Host.Step(10, frames: 10);
        Assert.Equal(0u, run.Manager.GetDownloadSpeed());
    }

    [Fact]
    public void A_killed_client_resumes_its_downloads()
    {
        using var run = new DownloadRun();
        FileService files = run.Online.Services.Files;
        var random = new Random(1);
        string[] names = [.. Enumerable.Range(0, 50).Select(i => $"file{i}")];
        foreach (string name in names)
            random.NextBytes(files.Files[name] = new byte[20_000 + random.Next(50_000)]);
        files.Fault = name => name == "file20" ? new FileFault { StallAfter = 10_000 } : null;

        string partial = Downloader.CachePath + "tmpfile20.quon", wanted = KilledClient.Describe(names, files.Files);
        using (System.Diagnostics.Process client = KilledClient.Start(run.Online.Services.Address, Folders.Persistent, wanted))
        {
            run.Online.Until(() => client.HasExited || (File.Exists(partial) && new FileInfo(partial).Length == 10_000));
            Assert.False(client.HasExited);
            client.Kill();
            client.WaitForExit();
        }

        int before = files.Traffic.Calls.Count;
        files.Fault = null;
        KilledClient.AddAll(run.Manager, run.Online.Services.Address, wanted);
        Assert.Equal([(true, 0)], run.ToEnd());
        Assert.Equal(30, files.Traffic.Calls.Count - before);
        Assert.Equal(("/files/file20", "bytes=10000-"), (files.Traffic.Calls[before].Path, files.Traffic.Calls[before].Headers.Range.ToString()));
        Assert.All(names, name => Assert.Equal(files.Files[name], File.ReadAllBytes(run.SavePathOf(name))));
        Assert.Empty(Directory.GetFiles(Downloader.CachePath));
    }

    [Fact]
    public void A_file_that_is_still_being_written_is_not_reported_as_complete()
    {
        using var run = new DownloadRun();
        run.Online.Services.Files.Files["a"] = new byte[1000];
        run.Online.Services.Files.Fault = static _ => new FileFault { StallAfter = 10 };
        var reports = new List<bool>();
        Add();
        run.Manager.Ready();
        run.Manager.Start(run.Owner);
        run.Online.Until(() => File.Exists(run.SavePathOf("a")));

        Add();

        Assert.Empty(reports);

        // Without a temporary name, the worker writes to the save path.
        void Add() => run.Manager.AddTaskData(run.Online.Services.Address + FileService.PathOf("a"), run.SavePathOf("a"), tmpFileName: null, 1000, null,
            checkHash: false, resume: false, (isComplete, _) => reports.Add(isComplete), null, putFirst: false);
    }

    [Fact]
    public void A_speed_limited_download_without_its_owner_releases_the_file()
    {
        const int megabyte = 1 << 20;
        using var run = new DownloadRun();
        run.Online.Services.Files.Files["a"] = new byte[megabyte];
        run.Manager.SetLimitSpeed(true);
        run.Begin("a");
        run.Online.Until(() => run.Manager.GetShowDownSize() > 0);
        EngineObject.DestroyNow(run.Owner.SceneObject);

        using var other = DownloaderManager.Create(1);
        other.AddTaskData(run.Online.Services.Address + FileService.PathOf("a"), run.SavePathOf("a"), "a", megabyte, null, checkHash: false, resume: false,
            null, null, putFirst: false);
        other.Ready();
        other.Start(SceneObject.Find("Launcher")!.Get<StageBehaviour>()!);

        run.Online.Until(() => !other.IsLoading);
        Assert.True(File.Exists(run.SavePathOf("a")));
    }

    [Fact]
    public void The_success_listener_may_end_the_run_and_start_the_next_one()
    {
        using var run = new DownloadRun();
        run.Online.Services.Files.Files["a"] = run.Online.Services.Files.Files["b"] = [1];
        run.Manager.OnLoadFileSuccess = task =>
        {
            if (!task.saveFilePath.EndsWith('a'))
                return;
            run.Manager.Stop(notify: true);
            run.Begin("b");
        };
        run.Begin("a");

        run.Online.Until(() => run.Ends.Count == 1);

        Assert.Equal(["a True", "b True"], run.Results);
    }

    [Fact]
    public void Progress_stays_within_the_total()
    {
        using var run = new DownloadRun();
        run.Online.Services.Files.Files["a"] = new byte[1000];
        run.Online.Services.Files.Files["b"] = new byte[50_000];
        run.Add("a", 1000);
        run.Add("b");
        run.Manager.Ready();
        Assert.Equal([(true, 0)], run.ToEnd());
        Assert.Equal((1000, 1000), (run.Manager.GetShowDownSize(), run.Manager.GetTotalDownSize()));
    }
}
