using System.Globalization;

namespace Desktop;

/// <summary>The parsed command-line arguments.</summary>
internal sealed record Options
{
    public const string Help = """
        Options:
          --size W×H          set the window size, e.g. 1280x720
          --frames N          quit after N frames
          --shot FILE         save the last frame as a PNG file; without --frames, quit as soon as the game
                              shows its first screen or a startup dialog opens (exit code 3)
          --data DIR          store preferences, downloads and logs in DIR
          --set NAME=VALUE    override a setting of client.settings.json for this run; may be repeated
          --help              show this help
        """;

    public int? Width { get; private init; }
    public int? Height { get; private init; }
    public int Frames { get; private init; }
    public string? Shot { get; private init; }
    public bool ShowHelp { get; private init; }

    /// <summary>The parse error; empty if the arguments are valid.</summary>
    public string Error { get; private init; } = "";

    public Dictionary<string, string> Values { get; } = new(StringComparer.OrdinalIgnoreCase);

    public static Options Read(IReadOnlyList<string> arguments)
    {
        var options = new Options();
        for (int i = 0; i < arguments.Count; i++)
        {
            string name = arguments[i];
            if (name is "--help" or "-h")
                return options with { ShowHelp = true };
            if (i + 1 >= arguments.Count)
                return options with { Error = $"{name} is unknown or needs a value." };
            string value = arguments[++i];
            switch (name)
            {
                case "--size":
                    string[] size = value.Split('x', '×', 'X');
                    if (size.Length != 2 || !IsNumber(size[0], out int width) || !IsNumber(size[1], out int height))
                        return options with { Error = $"--size expects a size like 1280x720, not \"{value}\"." };
                    options = options with { Width = width, Height = height };
                    break;
                case "--frames":
                    if (!IsNumber(value, out int frames))
                        return options with { Error = $"--frames expects a number of frames, not \"{value}\"." };
                    options = options with { Frames = frames };
                    break;
                case "--shot":
                    options = options with { Shot = value };
                    break;
                case "--data":
                    options.Values["Folders.Persistent"] = Path.GetFullPath(value);
                    break;
                case "--set":
                    int equals = value.IndexOf('=');
                    if (equals < 1)
                        return options with { Error = $"--set expects NAME=VALUE, not \"{value}\"." };
                    options.Values[value[..equals]] = value[(equals + 1)..];
                    break;
                default:
                    return options with { Error = $"Unknown option {name}." };
            }
        }

        return options;
    }

    private static bool IsNumber(string text, out int number) =>
        int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out number) && number > 0;
}
