using Engine.Application;

namespace Engine.Hosting;

/// <summary>Startup settings for a host. Unset values get defaults.</summary>
public sealed record HostSettings
{
    /// <summary>The application folder, whose "resources" subfolder holds the built-in assets.</summary>
    public string? Program { get; init; }
    /// <summary>Overrides <see cref="Folders.Streaming"/>, the folder of shipped content.</summary>
    public string? Streaming { get; init; }
    /// <summary>Overrides <see cref="Folders.Persistent"/>, the folder for data that survives restarts.</summary>
    public string? Persistent { get; init; }
    /// <summary>Overrides <see cref="Folders.Temporary"/>, the cache folder.</summary>
    public string? Temporary { get; init; }
    /// <summary>The value of <see cref="App.Version"/>.</summary>
    public string? Version { get; init; }
    /// <summary>The value of <see cref="App.Identifier"/>.</summary>
    public string? Identifier { get; init; }
    /// <summary>The value of <see cref="App.ProductName"/>.</summary>
    public string? ProductName { get; init; }
    /// <summary>Overrides <see cref="Device.Language"/>.</summary>
    public string? Language { get; init; }
    /// <summary>The layer names by index, at most 32.</summary>
    public string[]? Layers { get; init; }
    /// <summary>The values that <see cref="Settings.Text"/> returns.</summary>
    public IReadOnlyDictionary<string, string>? Values { get; init; }
    /// <summary>The command-line arguments that a restart passes to the new process.</summary>
    public string[]? Arguments { get; init; }
    /// <summary>Overrides the detected operating system in <see cref="App.Platform"/>.</summary>
    public Platform? Platform { get; init; }
    /// <summary>Overrides the detected network state in <see cref="Device.Reachability"/>.</summary>
    public Reachability? Reachability { get; init; }
    /// <summary>The initial window width.</summary>
    public int Width { get; init; } = 1080;
    /// <summary>The initial window height.</summary>
    public int Height { get; init; } = 1920;
    /// <summary>The seed of <see cref="App.Random"/>; null picks a random one.</summary>
    public int? Seed { get; init; }
}
