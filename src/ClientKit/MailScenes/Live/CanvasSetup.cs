using Engine.Application;
using Engine.Scene;
using Engine.Ui;

namespace Package.Runtime.DebugDemo;

/// <summary>Sets the live test scene's canvas up for an upright phone screen.</summary>
public sealed class CanvasSetup : StageBehaviour
{
    public Canvas canvas = null!;

    protected override void OnStarted()
    {
        if (canvas.SceneObject.Get<CanvasFitter>() is not { } fitter)
            return;
        fitter.Reference = new(1080, 1920);
        Screen.Side = ScreenSide.Portrait;
    }
}
