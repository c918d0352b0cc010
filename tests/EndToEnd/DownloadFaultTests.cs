using BrennAsset;
using Services;
using Services.Files;
using Services.Versions;

namespace EndToEnd;

/// <summary>What the player sees when a download fails, and that the next start recovers.</summary>
public sealed class DownloadFaultTests
{
    private static readonly Dictionary<string, FileFault> faults = new()
    {
        ["missing"] = new() { Status = 404 },
        ["refused"] = new() { Status = 503 },
        ["cut"] = new() { CutAfter = 1000 },
        ["changed"] = new() { Damaged = true },
    };

    [Theory]
    [InlineData("PackageManifest_Corvo", "missing", "")]
    [InlineData("PackageManifest_Main", "refused", "")]
    [InlineData(".bundle", "missing", "DownloadFailedErrorCode:-30005")]
    [InlineData(".bundle", "cut", "DownloadFailedErrorCode:")]
    [InlineData(".bytes", "changed", "DownloadFailedErrorCode:-30014")]
    public void A_failed_download_shows_a_dialog(string file, string fault, string message)
    {
        using var machine = new Machine();
        machine.Services.Files.Fault = path => path.Contains(file) ? faults[fault] : null;
        using Client client = machine.Start();
        client.WaitForEnd();
        Assert.Contains("could not", client.Question);
        Assert.Contains(message, client.Question);

        machine.Services.Files.Fault = null;
        machine.Play().Dispose();
    }

    [Fact]
    public void A_client_killed_in_the_middle_of_a_download_goes_on_where_it_was()
    {
        const int received = 20_000;
        PackageBundle largest = Machine.Content.First.Main.Manifest.BundleList.MaxBy(bundle => bundle.FileSize)!;
        using var machine = new Machine();
        machine.Services.Files.Fault = path => path.Contains(largest.FileHash) ? new FileFault { StallAfter = received } : null;
        using (Client client = machine.StartToStay())
        {
            client.WaitFor($"Start Download:{VersionService.ContentAt(machine.Services.Address)}/android/Main/{largest.FileHash}");
            Assert.True(SpinWait.SpinUntil(() =>
                new FileInfo(Path.Combine(machine.Data, "Sandbox/temp", $"tmp{largest.FileHash}.quon")) is { Exists: true, Length: received }, 60_000));
        }

        machine.Services.Files.Fault = null;
        int before = machine.Services.Files.Traffic.Calls.Count;
        machine.Play().Dispose();
        Call rest = machine.Services.Files.Traffic.Calls.Skip(before).Single(call => call.Path.Contains(largest.FileHash));
        Assert.Equal($"bytes={received}-", rest.Headers.Range.ToString());
    }

    [Fact]
    public void A_full_disk_is_reported_before_anything_is_downloaded()
    {
        using var machine = new Machine();
        long free = new DriveInfo(Path.GetTempPath()).AvailableFreeSpace;
        machine.PublishChanged(manifest =>
        {
            for (long size = 0; size < free; size += int.MaxValue)
                manifest.BundleList.Add(new PackageBundle { BundleName = $"large{size}.bundle", FileHash = $"{size:x32}", FileSize = int.MaxValue });
        });
        using Client client = machine.Start();
        client.WaitForEnd();
        Assert.Contains("DiskSpaceNotEnough", client.Question);
        Assert.DoesNotContain(machine.Downloads(), path => path.Contains("/Main/") && path.EndsWith(".bundle"));

        machine.Services.Versions.Publish(0, notify: false);
        machine.Play().Dispose();
    }
}
