using System.Reflection;
using Content;
using Desktop.Native;
using Engine.Hosting;
using Play;

namespace Desktop.Tests;

/// <summary>Tests that shutdown resets static state: a host that starts later in the same process must not meet the last one's objects.</summary>
public sealed class StaticStateTests
{
    private static readonly string[] assemblies =
        ["Quon.Engine", "Quon.Client", "Quon.ClientKit", "Quon.Abilities", "Quon.Audio", "Quon.Desktop", "Quon.JsonLibrary"];

    [Fact]
    public void No_static_field_holds_an_engine_object_once_the_game_has_ended()
    {
        string folder = Directory.CreateTempSubdirectory("quon-statics-").FullName;
        try
        {
            PlayAllPanels(folder);
            var search = new EngineObjectSearch();
            foreach (Assembly assembly in AppDomain.CurrentDomain.GetAssemblies().Where(assembly => assemblies.Contains(assembly.GetName().Name)))
                search.Visit(assembly);
            Assert.True(search.Found.Count == 0, string.Join('\n', search.Found));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    private static void PlayAllPanels(string folder)
    {
        var content = new GameContent(Path.GetFullPath("../../../../.local/tested", AppContext.BaseDirectory));
        using var game = new LocalGame(content, folder);
        using var host = new HeadlessHost(new HostSettings
        {
            Program = AppContext.BaseDirectory,
            Streaming = folder,
            Width = 160,
            Height = 90,
            Values = SettingsFile.Read(AppContext.BaseDirectory, new Dictionary<string, string>
            {
                ["Kit.Host"] = game.Services.Address,
                ["Outpost.Tour"] = "all",
            }, Assert.Fail),
        }, drawing: true);
        NativeClasses.Register();
        FirstScene.Open();
        bool isOver = false;
        host.WaitUntil(timeoutSeconds: 200, condition: () =>
        {
            host.Step(frames: 10);
            return isOver |= host.Entries.Any(entry => entry.Text == "The tour is over");
        });
    }
}
