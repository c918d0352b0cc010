using System.Diagnostics;
using System.Runtime.InteropServices;
using Builder;
using Content;
using Play;
using Services.Versions;

// Builds the small game, starts its services and then the client, which gets all arguments.
string folder = Environment.GetEnvironmentVariable("PLAY_FOLDER") is { Length: > 0 } chosen
    ? Path.GetFullPath(chosen)
    : Path.GetFullPath("../../../../.local", AppContext.BaseDirectory);
GameContent content;
try
{
    string built = Path.Combine(folder, "content");
    if (!Directory.Exists(built))
        Console.WriteLine("Making the game's images, models and sounds");
    content = new GameContent(built);
}
catch (Exception e) when (e is ContentException or IOException or UnauthorizedAccessException)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}

using var game = new LocalGame(content, Path.Combine(folder, "application"));
// The services' first reply is slow while their code is compiled: get that done while the client opens its window.
using var warmUp = new HttpClient();
_ = warmUp.GetAsync(game.Services.Address + VersionService.Path);
bool isSeen = new[] { "DISPLAY", "WAYLAND_DISPLAY" }.Any(name => !string.IsNullOrEmpty(Environment.GetEnvironmentVariable(name)));
bool takesPicture = !isSeen && !args.Any(argument => argument is "--shot" or "--frames" or "--help" or "-h");
string picture = Path.Combine(folder, "game.png");
File.Delete(picture);
int dataOption = Array.LastIndexOf(args, "--data");
string data = dataOption >= 0 && dataOption + 1 < args.Length ? Path.GetFullPath(args[dataOption + 1]) : Path.Combine(folder, "data");
string log = Path.Combine(folder, "client.log");
if (!args.Any(argument => argument is "--help" or "-h"))
    Console.WriteLine($"Services:    {game.Services.Address}\nData folder: {data}\nFull log:    {log}");

ProcessStartInfo start = game.Client(data, takesPicture ? [.. args, "--shot", picture] : args);
start.RedirectStandardError = true;
// A client that has restarted itself is no child of this program, but it inherits this pipe and ends when the pipe closes.
start.RedirectStandardInput = true;
start.Environment["QUON_APP_QUITWITHINPUT"] = "true";
using Process client = Process.Start(start)!;
bool isEnding = false;
using PosixSignalRegistration ending = PosixSignalRegistration.Create(PosixSignal.SIGTERM, signal =>
{
    // A second signal ends this program at once.
    signal.Cancel = !isEnding;
    isEnding = true;
    client.StandardInput.Close();
});
using (var console = new ClientConsole(log))
    console.Follow(client);
if (takesPicture && File.Exists(picture))
    Console.WriteLine($"There is no display. This is {(client.ExitCode == 0 ? "the game's first screen" : "how far the client came")}: {picture}");
return client.ExitCode;
