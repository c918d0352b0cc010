using Builder;

const string help = """
    dotnet run --project game/Builder -- [options]
      --content FOLDER          the source content, with a folder for each package: Main and Corvo
      --work FOLDER             keeps what is built, so that the next time is quicker
      --server FOLDER           takes what the content service serves
      --application FOLDER      takes what comes with the program: its folder "streaming"
      --code FILE               an assembly of the game; may be repeated, in the order in which they are loaded
      --version 1.0.0.*         the version on the server; the star becomes a number that belongs to the content
      --application-version V   the version that comes with the program, 1.0.0
      --environment NAME        part of the content's addresses, if there is one
      --version-service URL     tells the program which version holds
      --content-service URL     where it finds the packages while the version service doesn't answer
    """;

if (args is [] or ["--help" or "-h"])
{
    Console.WriteLine(help);
    return 0;
}

try
{
    ILookup<string, string> values = args.Chunk(2).ToLookup(pair => pair[0], pair => pair.Length > 1 ? pair[1] : throw new ContentException($"{pair[0]} needs a value."));
    if (values.FirstOrDefault(value => !help.Contains($"  {value.Key} ")) is { } unknown)
        throw new ContentException($"There is no option {unknown.Key}.\n{help}");
    BuildSettings settings = ReadSettings(values);
    BuildResult result = ContentBuilder.Build(settings);
    if (settings.Application != null && values["--version-service"].LastOrDefault() is { } versions)
        LaunchFiles.Write(settings.Application, settings.ApplicationVersion, settings.Environment, versions, values["--content-service"].LastOrDefault() ?? versions);
    foreach (string warning in result.Warnings)
        Console.WriteLine($"Warning: {warning}");
    foreach (BuiltPackage package in result.Packages)
        Console.WriteLine($"{package.Name} {package.Version}: {package.Manifest.AssetList.Count} assets in {package.Manifest.BundleList.Count} bundles, {package.Written} of them new");
    return 0;
}
catch (Exception e) when (e is ContentException or IOException or UnauthorizedAccessException)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}

static BuildSettings ReadSettings(ILookup<string, string> values)
{
    string? One(string name) => values[name].LastOrDefault();
    var settings = new BuildSettings
    {
        Content = One("--content") ?? throw new ContentException("Say where the content is: --content FOLDER."),
        Work = One("--work") ?? throw new ContentException("Say where built files are kept for the next time: --work FOLDER."),
        Server = One("--server"),
        Application = One("--application"),
        Code = [.. values["--code"]],
    };
    return settings with
    {
        Version = One("--version") ?? settings.Version,
        ApplicationVersion = One("--application-version") ?? settings.ApplicationVersion,
        Environment = One("--environment") ?? settings.Environment,
    };
}
