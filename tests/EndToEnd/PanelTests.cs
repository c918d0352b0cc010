namespace EndToEnd;

public sealed class PanelTests
{
    [Fact]
    public void All_panels_of_the_game_open_and_close_without_a_complaint()
    {
        using var machine = new Machine();
        using Client client = machine.StartToStay("--set", "Outpost.Tour=all");
        client.WaitFor("The tour is over");
        Assert.DoesNotContain("Error:", client.Log);
        Assert.DoesNotContain("Exception", client.Log);
        Assert.DoesNotContain("Warning:", client.Log);
    }
}
