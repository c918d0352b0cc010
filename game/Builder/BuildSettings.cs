namespace Builder;

/// <summary>What is to be built, and for whom.</summary>
public sealed record BuildSettings
{
    /// <summary>The source content: a folder for each package, "Main" and "Corvo". One that is missing makes an empty package.</summary>
    public required string Content { get; init; }

    /// <summary>A folder in which the builder keeps finished bundles, so that the next build is quicker.</summary>
    public required string Work { get; init; }

    /// <summary>The folder that the content server serves; null for none.</summary>
    public string? Server { get; init; }

    /// <summary>The streaming folder of the application; null for none.</summary>
    public string? Application { get; init; }

    /// <summary>The game's assemblies in the order in which they are loaded.</summary>
    public IReadOnlyList<string> Code { get; init; } = [];

    /// <summary>Fails the build if "Main" lacks the template with which the client starts the game.</summary>
    public bool RequiresStartupTemplate { get; init; }

    /// <summary>The version on the server. A star at the end becomes a number that belongs to the content, so that changed content is a new version.</summary>
    public string Version { get; init; } = "1.0.0.*";

    /// <summary>The version that the application came with. It must not be greater than that on the server.</summary>
    public string ApplicationVersion { get; init; } = "1.0.0";

    /// <summary>Part of the server's paths when there is one.</summary>
    public string Environment { get; init; } = "";

    /// <summary>How the files of bundles are named: 1 by digest, 4 by name and digest.</summary>
    public int NameStyle { get; init; } = 1;
}
