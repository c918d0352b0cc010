using Builder;

// dotnet run --project game/Builder -- --content game/Content --work out/work --server out/server --application out/streaming
//     [--code Game.dll]… [--version 1.0.0.*] [--application-version 1.0.0] [--environment test]
try
{
    BuildResult result = ContentBuilder.Build(ReadSettings(args));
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

static BuildSettings ReadSettings(string[] args)
{
    ILookup<string, string> values = args.Chunk(2).ToLookup(pair => pair[0], pair => pair.Length > 1 ? pair[1] : throw new ContentException($"{pair[0]} needs a value."));
    string[] known = ["--content", "--work", "--server", "--application", "--code", "--version", "--application-version", "--environment"];
    if (values.Select(value => value.Key).Except(known).FirstOrDefault() is { } unknown)
        throw new ContentException($"There is no option {unknown}. These are known: {string.Join(" ", known)}");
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
