using System.Collections;
using Engine.Application;

namespace Outpost;

/// <summary>For tests and screenshots. The setting "Outpost.Tour" is "all" to open and close every panel in turn, or the title of one panel to open.</summary>
public sealed class Tour : StageBehaviour
{
    private const int FramesEach = 30;

    private readonly List<(string Title, WeakReference Screen)> closed = [];

    protected override void OnStarted() => StartRoutine(Go());

    private IEnumerator Go()
    {
        SceneObject main = SceneObject.GetBelow<MainScreen>()!.SceneObject;
        if (Array.Find(PanelList.All, entry => entry.Title == Settings.Text("Outpost.Tour")) is { } wanted)
        {
            PanelScreen.Open(wanted, main);
            yield break;
        }

        foreach (PanelEntry entry in PanelList.All)
            yield return Visit(entry, main, FramesEach);
        yield return Revisit(main);
        GC.Collect();
        foreach (var (title, _) in closed.Take(PanelList.All.Length).Where(panel => panel.Screen.IsAlive))
            Log.Error($"The panel {title} stays in memory after it was closed");
        Log.Info("The tour is over");
    }

    // Chat and mail sign in to the same SDKs with different identities, so each must clean up for the next. The widgets have a page that stays closed.
    private IEnumerator Revisit(SceneObject main)
    {
        (int Objects, float Scale) Measure() => (SceneObject.FindAll<Transform>(inactive: true).Length, Canvas.Of(main.Transform)!.Scale);

        var before = Measure();
        foreach (Type kind in (Type[])[typeof(OlderMailPanel), typeof(LiveMailPanel), typeof(ChatPanel), typeof(WidgetPanel)])
            yield return Visit(PanelList.All.First(entry => entry.Kind == kind), main, frames: 2);
        var after = Measure();
        if (after.Objects > before.Objects || after.Scale != before.Scale)
            Log.Error($"The panels have changed the object count and the canvas scale from {before} to {after}");
    }

    private IEnumerator Visit(PanelEntry entry, SceneObject main, int frames)
    {
        PanelScreen panel = PanelScreen.Open(entry, main);
        for (int frame = 0; frame < frames; frame++)
            yield return null;
        yield return panel.SceneObject.GetBelow<IToured>()?.Tour();
        closed.Add((entry.Title, new(panel)));
        Destroy(panel.SceneObject);
        yield return null;
    }
}
