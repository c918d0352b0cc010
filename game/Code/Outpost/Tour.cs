using System.Collections;
using Engine.Application;

namespace Outpost;

/// <summary>Opens and closes one panel after the other, for tests. The setting "Outpost.Tour" starts it.</summary>
public sealed class Tour : StageBehaviour
{
    private const int FramesEach = 30;

    protected override void OnStarted() => StartRoutine(Go());

    private IEnumerator Go()
    {
        SceneObject main = SceneObject.GetBelow<MainScreen>()!.SceneObject;
        foreach (PanelEntry entry in PanelList.All)
        {
            PanelScreen panel = PanelScreen.Open(entry, main);
            for (int frame = 0; frame < FramesEach; frame++)
                yield return null;
            Destroy(panel.SceneObject);
            yield return null;
        }

        Log.Info("The tour is over");
    }
}
