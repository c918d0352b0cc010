using System.Diagnostics;
using Play;

// Builds the small game, starts its services and then the client, which gets all arguments.
string folder = Path.GetFullPath("../../../../.local", AppContext.BaseDirectory);
using var game = new LocalGame(Path.Combine(folder, "content"), Path.Combine(folder, "application"));

bool isSeen = new[] { "DISPLAY", "WAYLAND_DISPLAY" }.Any(name => !string.IsNullOrEmpty(Environment.GetEnvironmentVariable(name)));
string picture = Path.Combine(folder, "game.png");
bool takesPicture = !isSeen && !args.Any(argument => argument is "--shot" or "--frames" or "--help" or "-h");
using Process client = game.StartClient(Path.Combine(folder, "data"), takesPicture ? [.. args, "--shot", picture] : args);
// A client that starts anew hands its output on to the next one: it ends with the last of them.
while (client.StandardOutput.ReadLine() is { } line)
    Console.WriteLine(line);
client.WaitForExit();
if (takesPicture && File.Exists(picture))
    Console.WriteLine($"There is no display. This is {(client.ExitCode == 0 ? "the game's first screen" : "how far the client came")}: {picture}");
return client.ExitCode;
