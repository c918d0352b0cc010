using Builder;

const string help = """
    Builds a game's packages from its content and assemblies. docs/your-game.md has a complete example.
    Usage: dotnet run --project game/Builder -- [options]

    Required:
      --content FOLDER          the source content, with a folder for each package: Main and Corvo
      --code FILE               an assembly of the game; repeat it for several, in load order
      --work FOLDER             the build cache

    For the content server:
      --server FOLDER           receives the manifests and bundles to serve
      --version VERSION         their version; a final * becomes a number derived from the content (default: 1.0.0.*)
      --environment NAME        an extra folder level in the content URLs (default: none)

    For a client that you ship:
      --application FOLDER      the client's "streaming" folder; receives the manifests and the built-in bundles
      --application-version V   their version, not above --version (default: 1.0.0)
      --version-service URL     where the client asks for the current versions; without it no launch files are written
      --content-service URL     the URL of the --server folder, used until the version service has answered once
    """;

if (args.Length == 0 || args.Any(argument => argument is "--help" or "-h"))
{
    Console.WriteLine(help);
    return 0;
}

try
{
    ILookup<string, string> values = args.Chunk(2).ToLookup(pair => CheckOption(pair[0]), pair => pair is [_, not ['-', '-', ..]]
        ? pair[1] : throw new ContentException($"{pair[0]} needs a value."));
    string? versions = ReadUrl(values, "--version-service"), files = ReadUrl(values, "--content-service");
    BuildSettings settings = ReadSettings(values);
    BuildResult result = ContentBuilder.Build(settings);
    if (settings.Application != null && versions != null)
        LaunchFiles.Write(settings.Application, settings.ApplicationVersion, settings.Environment, versions, files ?? versions);
    foreach (string warning in result.Warnings)
        Console.WriteLine($"Warning: {warning}");
    foreach (BuiltPackage package in result.Packages)
        Console.WriteLine($"{package.Name} {package.Version}: {package.Manifest.AssetList.Count} assets "
            + $"in {package.Manifest.BundleList.Count} bundles, {package.Written} of them new");
    return 0;
}
catch (Exception e) when (e is ContentException or IOException or UnauthorizedAccessException)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}

static string CheckOption(string name) =>
    name.StartsWith("--") && help.Contains($"  {name} ") ? name : throw new ContentException($"There is no option {name}.\n{help}");

static string? ReadUrl(ILookup<string, string> values, string name) =>
    values[name].LastOrDefault() is not { } url ? null
    : Uri.TryCreate(url, UriKind.Absolute, out Uri? parsed) && parsed.Scheme is "http" or "https" ? url
    : throw new ContentException($"{name} takes a URL that begins with http:// or https://, not {url}.");

static BuildSettings ReadSettings(ILookup<string, string> values)
{
    string? One(string name) => values[name].LastOrDefault();
    var settings = new BuildSettings
    {
        Content = One("--content") ?? throw new ContentException("--content FOLDER is required: the folder with the packages Main and Corvo."),
        Work = One("--work") ?? throw new ContentException("--work FOLDER is required: a folder for the build cache."),
        Server = One("--server"),
        Application = One("--application"),
        Code = values.Contains("--code") ? [.. values["--code"]] : throw new ContentException("--code FILE is required: the game's assembly."),
        RequiresStartupTemplate = true,
    };
    return settings with
    {
        Version = One("--version") ?? settings.Version,
        ApplicationVersion = One("--application-version") ?? settings.ApplicationVersion,
        Environment = One("--environment") ?? settings.Environment,
    };
}
