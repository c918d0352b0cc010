using System.Collections;
using Engine.Application;

namespace Outpost;

/// <summary>For tests and screenshots. The setting "Outpost.Tour" is "all" to open and close every panel in turn, or the title of one panel to open.</summary>
public sealed class Tour : StageBehaviour
{
    private const int FramesEach = 30;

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
        {
            PanelScreen panel = PanelScreen.Open(entry, main);
            for (int frame = 0; frame < FramesEach; frame++)
                yield return null;
            yield return panel.SceneObject.GetBelow<IToured>()?.Tour();
            Destroy(panel.SceneObject);
            yield return null;
        }

        Log.Info("The tour is over");
    }
}
