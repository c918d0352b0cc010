namespace EndToEnd;

public sealed class PanelTests
{
    [Fact]
    public void All_panels_of_the_game_open_and_close_without_a_complaint()
    {
        using var machine = new Machine();
        using Client client = machine.StartToStay("--set", "Outpost.Tour=all");
        client.WaitFor("The tour is over");
        Assert.Contains("The hero ended in the clip death", client.Log);
        Assert.Contains("The knight has landed a blow", client.Log);
        Assert.Contains("The world was shown with every switch", client.Log);
        // A word of the gateway that comes when the chat is closed again goes to the session's log file, whose beginning is told.
        Assert.DoesNotContain(client.Log.Split('\n'), line =>
            (line.Contains("Error:") || line.Contains("Exception") || line.StartsWith("Warning:")) && !line.Contains("orvkWebsocketSDKLogPath:"));
    }
}
