namespace EndToEnd;

public sealed class PanelTests
{
    [Fact]
    public void All_panels_of_the_game_open_and_close_without_errors_or_warnings()
    {
        using var machine = new Machine();
        using Client client = machine.StartToStay("--set", "Outpost.Tour=all");
        client.WaitFor("The tour is over");
        Assert.Contains("The hero ended in the clip death", client.Log);
        Assert.Contains("The knight has landed a blow", client.Log);
        Assert.Contains("The world was shown with every switch", client.Log);
        Assert.Contains("Every sound has played", client.Log);
        foreach (string visited in (string[])["The chat has delivered a line", "LiveMailPanel lists mails", "OlderMailPanel lists mails"])
            Assert.Equal(2, client.Log.AsSpan().Count(visited));
        // The recycling layout reports its size in two warnings.
        IEnumerable<string> lines = client.Log.Split('\n').Where(line => !line.Contains("(rows)") && !line.Contains("_startIndex:"));
        // The mail cache announces a pushed mail's new page, which only the older screen listens for.
        lines = lines.Where(line => !line.Contains("IEventHandler of RefreshMailTypeUI"));
        // A gateway message that arrives after the chat has closed opens the session's log file, which logs its path as an error.
        Assert.DoesNotContain(lines, line =>
            (line.Contains("Error:") || line.Contains("Exception") || line.StartsWith("Warning:")) && !line.Contains("orvkWebsocketSDKLogPath:"));
    }
}
