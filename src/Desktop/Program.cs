using System.Diagnostics.CodeAnalysis;
using Desktop;
using Desktop.Native;
using Engine.Application;
using Engine.Hosting;

Options options = Options.Read(args);
if (options.ShowHelp)
{
    Console.WriteLine(Options.Help);
    return 0;
}

if (options.Error.Length > 0)
{
    Console.Error.WriteLine(options.Error);
    Console.Error.WriteLine(Options.Help);
    return 2;
}

Dictionary<string, string> values = SettingsFile.Read(AppContext.BaseDirectory, options.Values, Console.Error.WriteLine);
string title = Value("Window.Title", "Quon");
var settings = new HostSettings
{
    Program = AppContext.BaseDirectory,
    Streaming = Path.Combine(AppContext.BaseDirectory, Value("Folders.Streaming", "streaming")),
    Persistent = Value("Folders.Persistent") is { } data ? Path.Combine(AppContext.BaseDirectory, data) : null,
    Temporary = Path.Combine(Path.GetTempPath(), Value("App.Identifier", "com.quon.client")),
    Version = Value("App.Version", "1.0.0"),
    Identifier = Value("App.Identifier", "com.quon.client"),
    ProductName = title,
    Reachability = Enum.TryParse(Value("Device.Reachability", ""), out Reachability reachability) ? reachability : null,
    Values = values,
    Arguments = args,
    Width = options.Width ?? 1280,
    Height = options.Height ?? 720,
};
var host = new WindowHost(settings, title)
{
    Shot = options.Shot,
    ShotAfterFrames = options.Frames,
    FitsDisplay = options.Width == null,
    // Nobody would close the message box of an automatic run.
    ShowsErrors = options is { Shot: null, Frames: 0 },
};
host.HurriesWhile = static () => FirstScene.IsStarting;
string? dialogMessage = null;
if (options is { Shot: not null, Frames: 0 })
    host.EndsWhen = () => (dialogMessage = FirstScene.DialogMessage) != null || FirstScene.IsFinished;
int code = host.Run(() =>
{
    NativeClasses.Register();
    FirstScene.Open();
    if (Value("App.QuitWithInput", "") == "true")
        new Thread(QuitAtEndOfInput) { IsBackground = true }.Start();
});
if (dialogMessage == null)
    return code;
Console.WriteLine($"The player is asked: {dialogMessage}");
return 3;

void QuitAtEndOfInput()
{
    Console.OpenStandardInput().CopyTo(Stream.Null);
    host.Close();
}

[return: NotNullIfNotNull(nameof(fallback))]
string? Value(string name, string? fallback = null) => values.GetValueOrDefault(name) is { Length: > 0 } value ? value : fallback;
