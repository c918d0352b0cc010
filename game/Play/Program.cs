using System.Diagnostics;
using System.Runtime.InteropServices;
using Builder;
using Content;
using Play;

// Builds the small game, starts its services and then the client, which gets all arguments.
string folder = Path.GetFullPath("../../../../.local", AppContext.BaseDirectory);
GameContent content;
try
{
    content = new GameContent(Path.Combine(folder, "content"));
}
catch (ContentException e)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}

using var game = new LocalGame(content, Path.Combine(folder, "application"));
bool isSeen = new[] { "DISPLAY", "WAYLAND_DISPLAY" }.Any(name => !string.IsNullOrEmpty(Environment.GetEnvironmentVariable(name)));
bool takesPicture = !isSeen && !args.Any(argument => argument is "--shot" or "--frames" or "--help" or "-h");
string picture = Path.Combine(folder, "game.png");
File.Delete(picture);
using Process client = Process.Start(game.Client(Path.Combine(folder, "data"), takesPicture ? [.. args, "--shot", picture] : args))!;
// The window goes with the services: without them it could only complain.
using PosixSignalRegistration ending = PosixSignalRegistration.Create(PosixSignal.SIGTERM, signal =>
{
    signal.Cancel = true;
    client.Kill();
});
while (client.StandardOutput.ReadLine() is { } line)
    Console.WriteLine(line);
client.WaitForExit();
if (takesPicture && File.Exists(picture))
    Console.WriteLine($"There is no display. This is {(client.ExitCode == 0 ? "the game's first screen" : "how far the client came")}: {picture}");
return client.ExitCode;
