using System.Diagnostics;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.Extensions.FileProviders;
using SkiaSharp;

namespace EndToEnd;

/// <summary>Follows docs/your-game.md in an empty folder: writes its files and runs its commands.</summary>
public sealed class YourGameTests : IDisposable
{
    private const string PageUrl = "http://127.0.0.1:8080";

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
    public void The_guide_leads_to_text_on_the_screen_and_an_exception_in_an_update_shows_file_and_line()
    {
        IReadOnlyList<CodeBlock> blocks = new DocPage("your-game.md").Blocks;
        string log = Follow(blocks);
        Assert.Contains(blocks.Single(block => block.Language == "text").Text, log);
        Assert.DoesNotMatch("(?m)^(Error|Exception):", log);
        using SKBitmap shot = SKBitmap.Decode(Path.Combine(folder, "hello.png"));
        Assert.Equal(new SKColor(0, 51, 102), shot.GetPixel(0, 0));
        Assert.InRange(shot.Pixels.Count(pixel => pixel == SKColors.White), 500, 10_000);

        const string lastCall = "Close(true);";
        string code = blocks.Single(block => block.File == "Code/GameInit.cs").Text;
        int line = code.AsSpan(0, code.IndexOf(lastCall)).Count('\n') + 1;
        log = Follow(blocks.Where(block => !block.Text.StartsWith("dotnet publish")).Select(block => block with
        {
            Text = block.Text.Replace("1.0.1", "1.0.2").Replace(lastCall, lastCall + """ throw new System.Exception("Oops");"""),
        }));
        Assert.Contains("Exception: Oops", log);
        Assert.Matches($@"MyGame\.GamePlaying\.OnEnter.*GameInit\.cs:{line}\)", log);
    }

    /// <summary>Returns the output of all commands.</summary>
    private string Follow(IEnumerable<CodeBlock> blocks)
    {
        string output = "";
        foreach (CodeBlock block in blocks)
        {
            string text = block.Text.Replace(PageUrl, server.Urls.Single());
            if (block.File != null)
            {
                string path = Path.Combine(folder, block.File);
                Directory.CreateDirectory(Path.GetDirectoryName(path)!);
                File.WriteAllText(path, text);
            }
            else if (block.Language == "sh")
            {
                output += Run(text);
            }
        }

        return output;
    }

    private string Run(string commands)
    {
        // The repository is built already, and other tests are running its binaries.
        commands = commands.Replace("-c Release", $"-c {new DirectoryInfo(AppContext.BaseDirectory).Name} --no-build")
            .Replace("Quon.Desktop.dll", "Quon.Desktop.dll --size 640x360 --shot hello.png");
        var start = new ProcessStartInfo("bash", ["-ec", commands]) { WorkingDirectory = folder };
        start.Environment["QUON"] = DocPage.Repository;
        start.Environment["PublishReadyToRun"] = "false";
        // A build server that stays would hold the output pipes open.
        start.Environment["UseSharedCompilation"] = "false";
        start.Environment["MSBUILDDISABLENODEREUSE"] = "1";
        using var shell = new Client(start);
        shell.WaitForEnd();
        Assert.True(shell.ExitCode == 0, commands + shell.Log);
        return shell.Log;
    }
}
