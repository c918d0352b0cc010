using Engine.Application;
using Engine.Scene;
using Engine.Ui;

/// <summary>Chooses whether the canvas scales with the screen's width or its height, whenever the aspect ratio changes.</summary>
public class CanvasScale : StageBehaviour
{
    public ScreenMatchType screenMatchType = ScreenMatchType.ShowAll;

    private float knownAspect;

    public void CheckScreenSolution()
    {
        float aspect = (float)Screen.Width / Screen.Height;
        if (Numbers.Near(aspect, knownAspect))
            return;
        knownAspect = aspect;
        if (SceneObject.Get<CanvasFitter>() is not { } fitter)
            return;
        fitter.Match = screenMatchType switch
        {
            ScreenMatchType.ShowAll => aspect < fitter.Reference.X / fitter.Reference.Y ? 0 : 1,
            ScreenMatchType.Width => 0,
            _ => 1,
        };
    }

    protected override void OnCreated() => CheckScreenSolution();

    protected override void OnFrame() => CheckScreenSolution();
}

public enum ScreenMatchType
{
    /// <summary>Matches whichever dimension keeps the whole reference resolution on screen.</summary>
    ShowAll = 1,
    Width = 2,
    Height = 3,
}
