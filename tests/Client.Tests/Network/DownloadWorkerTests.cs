using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using BrennAsset;
using Engine.Application;
using QUON.Downloader;
using Services.Files;

namespace Client.Tests.Network;

public sealed class DownloadWorkerTests
{
    private static readonly byte[] content = [.. Enumerable.Range(0, 100_000).Select(i => (byte)(i * 31))];
    private static readonly string hash = HashUtility.BytesMD5(content);

    public static TheoryData<string, int, FileFault?, HttpDownloadTaskData> Attempts() => new()
    {
        { "whole", 0, null, new() { downSize = 100_000, checkHash = true, downHash = hash } },
        { "no size known", 0, null, new() },
        { "no Content-Length", 0, new() { NoLength = true }, new() { downSize = 100_000 } },
        { "not changed", -22512, new() { Status = 304 }, new() },
        { "no content", -30002, new() { Status = 204 }, new() },
        { "server error", -30003, new() { Status = 500 }, new() },
        { "not allowed", -30004, new() { Status = 401 }, new() },
        { "not there", -30005, new() { Status = 404 }, new() },
        { "overloaded", -30006, new() { Status = 503 }, new() },
        { "too short", -30007, new() { Missing = 1 }, new() { downSize = 100_000 } },
        { "too short, no Content-Length", -30007, new() { Missing = 1, NoLength = true }, new() { downSize = 100_000 } },
        { "cut", -30012, new() { CutAfter = 50_000 }, new() },
        { "damaged", -30014, new() { Damaged = true }, new() { checkHash = true, downHash = hash } },
        { "damaged, hash not checked", 0, new() { Damaged = true }, new() { downHash = hash } },
        { "hash in capitals", -30014, null, new() { checkHash = true, downHash = hash.ToUpperInvariant() } },
    };

    [Theory]
    [MemberData(nameof(Attempts))]
    public void An_attempt_ends_with_its_code_and_leaves_a_whole_file_or_none(string what, int code, FileFault? fault, HttpDownloadTaskData data)
    {
        using var online = new Online();
        online.Services.Files.Files["a"] = content;
        online.Services.Files.Fault = _ => fault;
        data.downUrl = online.Services.Address + FileService.PathOf("a");
        data.downFilePath = Folders.Temporary + "/new/file";
        Assert.Equal((what, code), (what, new HttpDownloadFile().Download(data)));
        Assert.Equal(code == 0, File.Exists(data.downFilePath));
        if (code == 0 && fault?.Damaged != true)
            Assert.Equal(content, File.ReadAllBytes(data.downFilePath));
    }

    [Theory]
    [InlineData("", -30006)]
    [InlineData("nowhere", -30006)]
    [InlineData("http://a b/", -30006)]
    [InlineData("ftp://127.0.0.1/", -22513)]
    [InlineData("http://127.0.0.1:{0}/500", -30015)]
    public void Invalid_and_unreachable_urls_fail_with_their_code(string address, int code)
    {
        using var online = new Online();
        using var closed = new ClosedPort();
        var data = new HttpDownloadTaskData { downUrl = string.Format(address, closed.Number), downFilePath = Folders.Temporary + "/file" };
        Assert.Equal(code, new HttpDownloadFile().Download(data));
        Assert.False(File.Exists(data.downFilePath));
    }

    [Theory]
    [InlineData(40_000, false, true, 0, "bytes=40000-")]
    [InlineData(40_000, false, false, -30014, "bytes=40000-")]
    [InlineData(40_000, true, true, 0, "bytes=40000-")]
    [InlineData(100_000, false, true, -30013, null)]
    [InlineData(100_001, false, true, -30013, null)]
    public void A_partial_file_is_continued_and_always_checked(int there, bool noRanges, bool isIntact, int code, string? range)
    {
        using var online = new Online();
        online.Services.Files.Files["a"] = content;
        online.Services.Files.Fault = _ => new FileFault { NoRanges = noRanges };
        var data = new HttpDownloadTaskData
        {
            downUrl = online.Services.Address + FileService.PathOf("a"),
            downFilePath = Folders.Temporary + "/file",
            downSize = content.Length,
            downHash = hash,
            resume = true,
        };
        File.WriteAllBytes(data.downFilePath, isIntact ? [.. content.Take(there), .. new byte[Math.Max(0, there - content.Length)]] : new byte[there]);
        Assert.Equal(code, new HttpDownloadFile().Download(data));
        Assert.Equal(range, online.Services.Files.Traffic.Calls.SingleOrDefault()?.Headers.Range);
        Assert.Equal(code == 0, File.Exists(data.downFilePath));
    }

    [Fact]
    public void The_log_says_why_a_certificate_was_refused()
    {
        using var online = new Online();
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        using X509Certificate2 certificate = new CertificateRequest("CN=other", key, HashAlgorithmName.SHA256)
            .CreateSelfSigned(DateTimeOffset.Now.AddDays(-1), DateTimeOffset.Now.AddDays(1));
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        _ = Task.Run(async () =>
        {
            await using var stream = new SslStream(new NetworkStream(await listener.AcceptSocketAsync(), ownsSocket: true));
            await stream.AuthenticateAsServerAsync(certificate);
            await stream.CopyToAsync(Stream.Null);
        });
        var data = new HttpDownloadTaskData { downUrl = $"https://{listener.LocalEndpoint}/a", downFilePath = Folders.Temporary + "/file" };
        Assert.Equal(-30006, new HttpDownloadFile().Download(data));
        online.Host.Step();
        Assert.Contains("RemoteCertificateNameMismatch", Assert.Single(online.WarningsAndErrors));
    }

    [Fact]
    public void A_stalled_server_times_out()
    {
        using var online = new Online();
        online.Services.Files.Files["a"] = content;
        var data = new HttpDownloadTaskData { downUrl = online.Services.Address + FileService.PathOf("a"), downFilePath = Folders.Temporary + "/file" };
        online.Services.Files.Fault = _ => new FileFault { StallAfter = 10_000 };
        Assert.Equal(-30011, CodeAfterSilence(file => file.curPosition == 10_000));
        online.Services.Files.Traffic.Hold();
        Assert.Equal(-30006, CodeAfterSilence(_ => online.Services.Files.Traffic.Calls.Count == 2));
        Assert.False(File.Exists(data.downFilePath));

        int CodeAfterSilence(Func<HttpDownloadFile, bool> isSilent)
        {
            var file = new HttpDownloadFile();
            Task<int> attempt = Task.Run(() => file.Download(data));
            online.Until(() => isSilent(file));
            online.Until(() =>
            {
                online.Clock.Advance(TimeSpan.FromSeconds(10));
                return attempt.IsCompleted;
            });
            return attempt.Result;
        }
    }

    [Fact]
    public void The_speed_limit_allows_100_KB_per_frame_without_timing_out()
    {
        using var online = new Online();
        online.Services.Files.Files["a"] = new byte[350_000];
        using var worker = new Downloader();
        worker.SetLimitSpeed(true);
        worker.Download(new DownloaderTaskData(online.Services.Address + FileService.PathOf("a"), 0, Folders.Persistent + "/a", "a", false));
        foreach (uint size in (uint[])[102_400, 204_800, 307_200])
        {
            online.Until(() => worker.GetDownSize() == size || worker.state == Downloader.DownloadState.DataProcessingError);
            Assert.Equal(Downloader.DownloadState.Ing, worker.state);
            // Time spent waiting for a frame must not count towards the timeout.
            online.Clock.Advance(TimeSpan.FromMinutes(1));
            worker.Update();
        }

        online.Until(() => worker.state == Downloader.DownloadState.Success);
    }

    [Fact]
    public void Urls_are_tried_in_order_on_each_retry()
    {
        using var online = new Online();
        online.Services.Files.Fault = _ => new FileFault { Status = 503 };
        var task = new DownloaderTaskData([Url("a"), Url("b")], 0, Folders.Persistent + "/new/x", "x", false);
        using var worker = new Downloader();
        worker.Download(task);
        for (int retries = 2; retries >= 0; retries--)
        {
            online.Until(() => worker.state == Downloader.DownloadState.DataProcessingError);
            Assert.Equal((-30006, retries > 0), (task.errorCode, worker.IsNeedReTry()));
            if (retries > 0)
                worker.ReTry();
        }

        Assert.Equal(["a", "b", "a", "b", "a", "b"], online.Services.Files.Traffic.Calls.Select(call => call.Path[^1..]));

        online.Services.Files.Files["b"] = content;
        online.Services.Files.Fault = null;
        worker.Download(task);
        online.Until(() => worker.state == Downloader.DownloadState.Success);
        Assert.Equal(content, File.ReadAllBytes(task.saveFilePath));
        Assert.Empty(Directory.GetFiles(Downloader.CachePath));

        // The next file begins with the URL that worked, also in another worker: the first one may take ten seconds to fail.
        using var other = new Downloader();
        other.Download(new DownloaderTaskData([Url("a"), Url("b")], 0, Folders.Persistent + "/next", "next", false));
        online.Until(() => other.state == Downloader.DownloadState.Success);
        Assert.Equal(["a", "b", "b"], online.Services.Files.Traffic.Calls.Skip(6).Select(call => call.Path[^1..]));

        // No retry after a 404, or while offline.
        task.downUrls = [Url("c")];
        worker.Download(task);
        online.Until(() => worker.state == Downloader.DownloadState.DataProcessingError);
        Assert.False(worker.IsNeedReTry());
        task.errorCode = -30006;
        Assert.True(worker.IsNeedReTry());
        online.Host.Reachability = Reachability.None;
        Assert.False(worker.IsNeedReTry());

        string Url(string file) => online.Services.Address + FileService.PathOf(file);
    }

    [Fact]
    public void A_download_fails_when_its_file_cannot_be_moved_to_the_save_path()
    {
        using var online = new Online();
        online.Services.Files.Files["a"] = content;
        string place = Folders.Persistent + "/taken";
        Directory.CreateDirectory(place + "/below");
        var task = new DownloaderTaskData(online.Services.Address + FileService.PathOf("a"), 0, place, "a", false);
        using var worker = new Downloader();
        worker.Download(task);
        online.Until(() => worker.state == Downloader.DownloadState.DataProcessingError);
        Assert.Equal(-30011, task.errorCode);
        Assert.Empty(Directory.GetFiles(Downloader.CachePath));
        // It gives up only after a while: another program may have the file open.
        Assert.Contains(online.Host.Entries, entry => entry.Text.StartsWith("Waiting to replace " + place, StringComparison.Ordinal));
    }

    [Fact]
    public void A_stopped_attempt_releases_its_file_before_the_next_begins()
    {
        using var online = new Online();
        online.Services.Files.Files["a"] = content;
        online.Services.Files.Fault = _ => online.Services.Files.Traffic.Calls.Count == 1 ? new FileFault { StallAfter = 50_000 } : null;
        using Downloader first = new(), second = new();
        first.Download(Task("one"));
        online.Until(() => first.GetDownSize() == 50_000);
        second.Download(Task("two"));
        online.Host.Step();
        Assert.Equal(Downloader.DownloadState.Ready, second.state);
        first.Stop();
        Assert.Equal(Downloader.DownloadState.None, first.state);
        online.Until(() => second.state == Downloader.DownloadState.Success);
        Assert.Equal(content, File.ReadAllBytes(Folders.Persistent + "/two"));
        Assert.False(File.Exists(Folders.Persistent + "/one"));

        DownloaderTaskData Task(string name) =>
            new(online.Services.Address + FileService.PathOf("a"), 100_000, Folders.Persistent + "/" + name, "../same", true);
    }

    [Fact]
    public void ClearCacheFolder_creates_or_empties_the_folder()
    {
        using var online = new Online();
        Downloader.ClearCacheFolder();
        File.WriteAllText(Downloader.CachePath + "tmpa.quon", "");
        Directory.CreateDirectory(Downloader.CachePath + "b/c");
        Downloader.ClearCacheFolder();
        Assert.Empty(Directory.GetFileSystemEntries(Folders.Persistent + "/Sandbox/temp"));
    }

    [Fact]
    public void A_download_ends_as_soon_as_it_is_longer_than_expected()
    {
        const int expected = 1000, sizeDoesNotMatch = -30007;
        using var online = new Online();
        online.Services.Files.Files["a"] = new byte[10 * expected];
        online.Services.Files.Fault = static _ => new FileFault { NoLength = true, StallAfter = 2 * expected };
        var data = new HttpDownloadTaskData
        {
            downUrl = online.Services.Address + FileService.PathOf("a"),
            downFilePath = Folders.Temporary + "/a",
            downSize = expected,
        };

        // It runs beside the test: without the check it would wait for the rest until the frozen clock moves.
        Task<int> attempt = Task.Run(() => new HttpDownloadFile().Download(data));

        online.Until(() => attempt.IsCompleted);
        Assert.Equal(sizeDoesNotMatch, attempt.Result);
    }
}
