namespace EndToEnd;

/// <summary>What the player sees when the version service fails, and that the next start recovers.</summary>
public sealed class VersionFaultTests
{
    [Fact]
    public void Without_the_version_service_the_game_runs_as_it_was_delivered()
    {
        using var machine = new Machine();
        machine.Services.Versions.Traffic.Status = 500;
        using Client client = machine.Play();
        Assert.Equal(6, machine.Services.Versions.Traffic.Calls.Count);
        Assert.Contains("Outpost 1.0.0: ", client.Log);

        machine.Services.Versions.Traffic.Status = null;
        using Client next = machine.Play();
        Assert.Contains("Outpost 1.0.1.", next.Log);

        // From now on the client falls back to the last good reply.
        machine.Services.Versions.Traffic.Status = 500;
        using Client last = machine.Play();
        Assert.Contains("Outpost 1.0.1.", last.Log);
    }

    [Theory]
    [InlineData("a page of some hotel", "answer can't be read")]
    [InlineData("{\"retCode\":0}", "answer can't be read")]
    [InlineData("{\"retCode\":1004,\"retMsg\":\"This version is too old.\"}", "This version is too old.")]
    public void An_invalid_reply_shows_a_dialog_and_the_next_start_asks_again(string answer, string message)
    {
        using var machine = new Machine();
        machine.Services.Versions.Traffic.Answer = answer;
        using Client client = machine.Start();
        client.WaitForEnd();
        Assert.Contains("could not find out its newest version", client.Question);
        Assert.Contains(message, client.Question);

        machine.Services.Versions.Traffic.Answer = null;
        machine.Play().Dispose();
    }

    [Fact]
    public void An_outdated_client_stops_at_the_forced_upgrade_dialog()
    {
        using var machine = new Machine();
        machine.Services.Versions.Change = reply => (reply["data"]!["appUpdateStrategy"], reply["data"]!["recommendAppVersion"]) = (1, "2.0");
        using Client client = machine.Start();
        client.WaitForEnd();
        Assert.Contains("2.0", client.Question);
        Assert.Empty(machine.Downloads());
    }
}
