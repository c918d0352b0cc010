using Engine.Application;

namespace Engine.Hosting;

/// <summary>What a host needs to know at the start; what is not given is chosen.</summary>
public sealed record HostSettings
{
    /// <summary>The folder of the program, with the built-in resources in "resources".</summary>
    public string? Program { get; init; }
    /// <summary>The folder of the files that came with the program.</summary>
    public string? Streaming { get; init; }
    /// <summary>The folder of the files that stay.</summary>
    public string? Persistent { get; init; }
    /// <summary>The folder of the files that may go.</summary>
    public string? Temporary { get; init; }
    /// <summary>The program's version.</summary>
    public string? Version { get; init; }
    /// <summary>The program's unique name.</summary>
    public string? Identifier { get; init; }
    /// <summary>The program's name for people.</summary>
    public string? ProductName { get; init; }
    /// <summary>The device's language, as <see cref="Device.Language"/> gives it.</summary>
    public string? Language { get; init; }
    /// <summary>The names of the layers.</summary>
    public string[]? Layers { get; init; }
    /// <summary>The values that <see cref="Settings.Text"/> gives.</summary>
    public IReadOnlyDictionary<string, string>? Values { get; init; }
    /// <summary>The program's arguments, used again by a restart.</summary>
    public string[]? Arguments { get; init; }
    /// <summary>The system that the program believes to run on.</summary>
    public Platform? Platform { get; init; }
    /// <summary>How the machine is connected, when the system's word does not count.</summary>
    public Reachability? Reachability { get; init; }
    /// <summary>The width of the window.</summary>
    public int Width { get; init; } = 1080;
    /// <summary>The height of the window.</summary>
    public int Height { get; init; } = 1920;
    /// <summary>Where <see cref="App.Random"/> begins.</summary>
    public int? Seed { get; init; }
}
