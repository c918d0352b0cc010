using System.Diagnostics;

namespace EndToEnd;

public sealed class PlayTests
{
    // Not .local itself, which holds the screenshot, log and launch files of the developer's own ./play.
    private static readonly string playFolder = Path.GetFullPath("../../../../.local/tested-play", AppContext.BaseDirectory);

    [Fact]
    public void Without_a_display_the_play_command_saves_a_screenshot_of_the_game()
    {
        string folder = Directory.CreateTempSubdirectory("quon-play-").FullName;
        ProcessStartInfo start = Play("--size", "320x180", "--data", folder);
        start.Environment.Remove("DISPLAY");
        start.Environment.Remove("WAYLAND_DISPLAY");
        using var client = new Client(start);
        client.WaitForEnd();
        Assert.True(client.ReachedGame, client.Log);
        string picture = client.Log.Split("This is the game's first screen: ")[1].TrimEnd();
        Assert.StartsWith(playFolder, picture);
        Assert.True(File.Exists(picture), picture);
        Assert.Contains("Data folder: " + folder, client.Log);
        Assert.DoesNotContain("Info: ", client.Log);
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void SIGTERM_ends_the_play_command_together_with_the_client()
    {
        string folder = Directory.CreateTempSubdirectory("quon-play-").FullName;
        using var client = new Client(Play("--size", "160x90", "--data", folder, "--frames", "1000000"));
        Assert.True(SpinWait.SpinUntil(() => Directory.Exists(Path.Combine(folder, "Sandbox")), TimeSpan.FromMinutes(5)), client.Log);
        client.Terminate();
        client.WaitForEnd();
        Assert.True(client.ReachedGame, client.Log);
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void The_play_command_lists_the_options_of_the_client()
    {
        using var machine = new Machine();
        using Client client = machine.StartToStay("--help");
        using var play = new Client(new("bash", [DocPage.Repository + "/play", "--help"]));
        client.WaitForEnd();
        play.WaitForEnd();
        Assert.Equal(client.Log, play.Log);
    }

    private static ProcessStartInfo Play(params string[] options) =>
        new("dotnet", [Path.Combine(AppContext.BaseDirectory, "Quon.Play.dll"), .. options]) { Environment = { ["PLAY_FOLDER"] = playFolder } };
}
