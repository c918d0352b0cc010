namespace EndToEnd;

public sealed class UpdateTests
{
    [Fact]
    public void A_version_published_while_the_client_was_closed_is_there_after_the_start()
    {
        using var machine = new Machine();
        machine.Play().Dispose();
        machine.Downloads();
        machine.Services.Versions.Publish(1, notify: true);
        using Client client = machine.Play();
        Assert.Contains($"Outpost {Machine.Content.Second.Main.Version}: A new day", client.Log);

        // Two manifests, and only the bundles that changed.
        var known = Machine.Content.First.Packages.SelectMany(package => package.Manifest.BundleList).Select(bundle => bundle.FileHash).ToHashSet();
        string[] news = [.. Machine.Content.Second.Packages.SelectMany(package => package.Manifest.BundleList)
            .Select(bundle => bundle.FileHash).Where(hash => !known.Contains(hash))];
        string[] downloads = machine.Downloads();
        Assert.Equal(news.Length + 2, downloads.Length);
        Assert.All(news, hash => Assert.Contains(downloads, path => path.Contains(hash)));
    }

    [Fact]
    public void A_version_published_during_play_is_applied_at_once()
    {
        using var machine = new Machine();
        using Client client = machine.StartToStay();
        client.WaitFor("Outpost 1.0.1");
        WaitForServer(client, machine);
        machine.Services.Versions.Publish(1, notify: true);
        client.WaitFor($"Outpost {Machine.Content.Second.Main.Version}: A new day");
        client.WaitFor("Fireball 15");

        // A version that is announced during an update is applied too, before the game is entered again.
        machine.Services.Versions.Change = _ =>
        {
            machine.Services.Versions.Change = null;
            machine.Services.Versions.Publish(0, notify: true);
        };
        machine.Services.Versions.Publish(1, notify: true);
        client.WaitFor("Outpost 1.0.1", times: 2);
        client.Terminate();
        client.WaitForEnd();
        Assert.Equal(3, client.Log.AsSpan().Count("GamePlaying ----> OnEnter"));
    }

    [Fact]
    public void New_code_published_during_play_asks_the_player_to_restart()
    {
        using var machine = new Machine();
        using var player = new Player();
        using Client client = machine.StartFor(player);
        WaitForServer(client, machine);
        machine.PublishCode([.. File.ReadAllBytes($"{Machine.Content.Server}/android/Main/{Machine.Code.FileHash}.bytes"), 0], notify: true);
        // The dialog's only button.
        Assert.True(player.Sees(static screen => screen.GetPixel(280, 198) is { Red: > 200, Green: > 120, Blue: < 130 }), client.Log);
        Assert.Equal(1, client.Log.AsSpan().Count("GamePlaying ----> OnEnter"));
    }

    // The client knows of its connection before the server does.
    private static void WaitForServer(Client client, Machine machine)
    {
        client.WaitFor("newState State_Connected");
        Assert.True(SpinWait.SpinUntil(() => machine.Services.Game.Clients.Count > 0, 60_000));
    }
}
