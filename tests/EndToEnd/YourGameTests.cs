using System.Diagnostics;
using System.Text.RegularExpressions;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.Extensions.FileProviders;
using SkiaSharp;

namespace EndToEnd;

/// <summary>Follows docs/your-game.md in an empty folder: writes its files and runs its commands.</summary>
public sealed class YourGameTests : IDisposable
{
    private const string PageUrl = "http://127.0.0.1:8080", Assets = "Content/Main/Assets/BrennAssets/";

    // In a window of 640 × 360.
    private static readonly SKRectI title = new(200, 10, 440, 66), bestScore = new(280, 68, 360, 88), gems = new(20, 12, 100, 38), button = new(260, 306, 380, 344);

    private readonly string folder = Directory.CreateTempSubdirectory("quon-your-game-").FullName;
    private readonly WebApplication server;

    public YourGameTests()
    {
        WebApplicationBuilder builder = WebApplication.CreateEmptyBuilder(new());
        builder.WebHost.UseKestrelCore().UseUrls("http://127.0.0.1:0");
        server = builder.Build();
        var files = new PhysicalFileProvider(Directory.CreateDirectory(Path.Combine(folder, "server")).FullName);
        server.UseStaticFiles(new StaticFileOptions { FileProvider = files, ServeUnknownFileTypes = true });
        server.StartAsync().Wait();
    }

    public void Dispose()
    {
        server.DisposeAsync().AsTask().Wait();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void The_guide_leads_to_a_game_that_keeps_its_best_score_and_shows_where_an_exception_was_thrown()
    {
        CodeBlock[] blocks = [.. new DocPage("your-game.md").Blocks];
        string start = blocks.Single(block => block.Text.StartsWith("dotnet client/")).Text;
        string log = Follow(blocks.TakeWhile(block => block.Text != start));
        Assert.Contains(blocks.Single(block => block.Language == "text").Text, log);
        using SKBitmap hello = Show(start);
        Assert.Equal(new SKColor(0, 51, 102), hello.GetPixel(0, 0));
        Assert.InRange(hello.Pixels.Count(pixel => pixel == SKColors.White), 500, 10_000);

        Follow(blocks.SkipWhile(block => block.Text != start).Skip(1));
        using SKBitmap before = Show(start);
        Play(start);
        using SKBitmap after = Show(start);
        Assert.Equal(Part(before, title), Part(after, title));
        Assert.NotEqual(Part(before, bestScore), Part(after, bestScore));

        // As after a power cut: the game waits while they are downloaded again.
        foreach (string file in Directory.EnumerateFiles($"{folder}/data/Sandbox/CacheFiles/Main/BundleFiles", "*", SearchOption.AllDirectories))
            File.WriteAllBytes(file, new byte[new FileInfo(file).Length]);
        Run(start.TrimEnd() + " --shot repaired.png");

        const string lastCall = "Close(true);";
        string code = blocks.Single(block => block.File == "Code/GameInit.cs").Text;
        int line = code.AsSpan(0, code.IndexOf(lastCall)).Count('\n') + 1;
        Write("Code/GameInit.cs", code.Replace(lastCall, lastCall + """ throw new System.Exception("Oops");"""));
        foreach (string file in (string[])["GameServer.cs", "GameUpdate.cs"])
            File.Copy($"{DocPage.Repository}/game/Code/Outpost/{file}", $"{folder}/Code/{file}");
        AddExamples(blocks.Last(block => block.File == Assets + "ModelTemplate/game.template"));
        Assert.DoesNotContain("Warning: ", Run("sh release.sh 1.0.3"));
        log = Run(start.TrimEnd() + " --shot oops.png");
        Assert.Matches($@"Exception: Oops\n.*MyGame\.GamePlaying.*OnEnter.*GameInit\.cs:{line}\)", log);
        Assert.Single(Problems(log));
    }

    /// <summary>Starts a round, collects a gem and closes the client.</summary>
    private void Play(string start)
    {
        using var player = new Player();
        using Client client = player.Open(Shell(start), "Quon");
        Assert.True(player.Sees(HasButton), client.Log);
        player.Click(button.MidX, button.MidY);
        Assert.True(player.Sees(static screen => !HasButton(screen)), client.Log);
        using SKBitmap first = player.Look();
        string none = Part(first, gems);
        // The first gem lies on this diagonal. A slow machine may need more than one run past it.
        string[] there = ["Right", "Up"], back = ["Left", "Down"];
        Assert.True(Enumerable.Range(0, 10).Any(run => player.Hold(run % 2 == 0 ? there : back, until: screen => Part(screen, gems) != none)), client.Log);
        client.Terminate();
        client.WaitForEnd();
        Assert.Empty(Problems(client.Log));
    }

    private static bool HasButton(SKBitmap screen) => screen.GetPixel(button.Left + 5, button.Top + 5) is { Red: > 200, Green: < 120, Blue: < 100 };

    /// <summary>The pixels of a part of the picture.</summary>
    private static string Part(SKBitmap picture, SKRectI area)
    {
        using var part = new SKBitmap();
        Assert.True(picture.ExtractSubset(part, area));
        return string.Join(' ', part.Pixels);
    }

    private static MatchCollection Problems(string log) => Regex.Matches(log, "(?m)^(Warning|Error|Exception): .*");

    /// <summary>Adds the examples of docs/classes.md to the game: the code as a method, the components as an object of the template.</summary>
    private void AddExamples(CodeBlock template)
    {
        var page = new DocPage("classes.md");
        ILookup<bool, string> examples = page.Examples.ToLookup(static example => example.StartsWith('{'));
        IEnumerable<string> code = examples[false].Select(static code => Regex.IsMatch(code, @"^\w+$") ? $"Try(() => nameof({code}))" : $"Try(() => {code})");
        Write("Code/Examples.cs", page.Blocks.Single().Text.TrimEnd().TrimEnd('}') + $$"""
                public void All()
                {
                    {{string.Join(";\n        ", code)}};
                }

                private static void Try(Action example) { }

                private static void Try<T>(Func<T> example) { }
            }
            """);
        const string sun = """{ "name": "Sun",""";
        const string named = """{ "id": "line", "components": [{ "type": "Label" }] }, { "id": "rows", "components": [{ "type": "UiRectangle" }] }""";
        Write(template.File!, template.Text.Replace(sun, $$"""{ "components": [{{string.Join(", ", examples[true])}}], "children": [{{named}}] }, """ + sun));
        Write(Assets + "ModelTemplate/coin.template", "{}");
        using SKStreamAsset font = SKTypeface.Default.OpenStream();
        byte[] bytes = new byte[font.Length];
        font.Read(bytes, bytes.Length);
        File.WriteAllBytes(Path.Combine(folder, Assets, "title.ttf"), bytes);
        Run($"ffmpeg -loglevel error -i {Assets}Audio/chime.wav {Assets}Audio/music.ogg");
    }

    /// <summary>Returns the output of all commands.</summary>
    private string Follow(IEnumerable<CodeBlock> blocks)
    {
        string output = "";
        foreach (CodeBlock block in blocks)
        {
            if (block.File != null)
                Write(block.File, block.Text);
            else if (block.Language == "sh")
                output += Run(block.Text);
        }

        return output;
    }

    private void Write(string file, string text)
    {
        string path = Path.Combine(folder, file);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, Adapt(text));
    }

    /// <summary>Starts the client and returns the first screen of the game.</summary>
    private SKBitmap Show(string start)
    {
        Assert.Empty(Problems(Run(start.TrimEnd() + " --shot shot.png")));
        return SKBitmap.Decode(Path.Combine(folder, "shot.png"));
    }

    private string Run(string commands)
    {
        using var shell = new Client(Shell(commands));
        shell.WaitForEnd();
        Assert.True(shell.ExitCode == 0, commands + shell.Log);
        return shell.Log;
    }

    private ProcessStartInfo Shell(string commands)
    {
        var start = new ProcessStartInfo("bash", ["-ec", Adapt(commands)]) { WorkingDirectory = folder };
        start.Environment["QUON"] = DocPage.Repository;
        start.Environment["PublishReadyToRun"] = "false";
        // A build server that stays would hold the output pipes open.
        start.Environment["UseSharedCompilation"] = "false";
        start.Environment["MSBUILDDISABLENODEREUSE"] = "1";
        return start;
    }

    private string Adapt(string text) => text.Replace(PageUrl, server.Urls.Single())
        // The repository is built already, and other tests are running its binaries.
        .Replace("-c Release", $"-c {new DirectoryInfo(AppContext.BaseDirectory).Name} --no-build")
        .Replace("Quon.Desktop.dll", "Quon.Desktop.dll --size 640x360");
}
