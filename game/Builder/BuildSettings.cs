namespace Builder;

/// <summary>The inputs and output folders of a build.</summary>
public sealed record BuildSettings
{
    /// <summary>The source content: a folder for each package, "Main" and "Corvo". One that is missing makes an empty package.</summary>
    public required string Content { get; init; }

    /// <summary>The build cache, which keeps finished bundles for the next build.</summary>
    public required string Work { get; init; }

    /// <summary>The folder that the content server serves; null for none.</summary>
    public string? Server { get; init; }

    /// <summary>The streaming folder of the application; null for none.</summary>
    public string? Application { get; init; }

    /// <summary>The game's assemblies in the order in which they are loaded.</summary>
    public IReadOnlyList<string> Code { get; init; } = [];

    /// <summary>Fails the build if "Main" lacks the template with which the client starts the game.</summary>
    public bool RequiresStartupTemplate { get; init; }

    /// <summary>The version on the server. A final * is replaced by a hash of the content, so that changed content gets a new version.</summary>
    public string Version { get; init; } = "1.0.0.*";

    /// <summary>The version that the application came with. It must not be greater than that on the server.</summary>
    public string ApplicationVersion { get; init; } = "1.0.0";

    /// <summary>An extra folder level in the content URLs; empty for none.</summary>
    public string Environment { get; init; } = "";

    /// <summary>How bundle files are named: 1 by hash, 4 by name and hash.</summary>
    public int NameStyle { get; init; } = 1;
}
