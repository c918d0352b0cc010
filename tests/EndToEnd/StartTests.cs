namespace EndToEnd;

public sealed class StartTests
{
    [Fact]
    public void The_first_start_downloads_the_game_and_the_second_one_nothing()
    {
        using var machine = new Machine();
        Assert.Empty(Machine.Content.First.Warnings);
        using Client first = machine.Play();
        string[] downloads = machine.Downloads();
        Assert.Contains($"Outpost {Machine.Content.First.Main.Version}: All is quiet", first.Log);
        Assert.Equal(downloads.Distinct(), downloads);
        Assert.Contains(downloads, path => path.EndsWith($"PackageManifest_Main_{Machine.Content.First.Main.Version}.zip"));
        string[] onDemand = [.. Machine.Content.First.Main.Manifest.BundleList
            .Where(bundle => bundle.BundleName.Contains("postcards")).Select(bundle => bundle.FileHash)];
        Assert.Equal(3, onDemand.Length);
        Assert.DoesNotContain(downloads, path => onDemand.Any(path.Contains));

        int questions = machine.Services.Versions.Traffic.Calls.Count;
        using Client second = machine.Play();
        Assert.Contains("Outpost 1.0.1", second.Log);
        Assert.Empty(machine.Downloads());
        Assert.Equal(questions + 1, machine.Services.Versions.Traffic.Calls.Count);
        Assert.DoesNotContain("Error:", first.Log + second.Log);
        Assert.DoesNotContain("Exception", first.Log + second.Log);
    }
}
