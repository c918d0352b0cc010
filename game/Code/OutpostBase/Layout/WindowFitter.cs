using Engine.Application;

namespace Outpost;

/// <summary>Scales the canvas so that it is 1080 units wide in a portrait window, and at least 1600 × 1080 in a landscape one.</summary>
public sealed class WindowFitter : StageBehaviour
{
    private const float ShorterSide = 1080, MinLandscapeWidth = 1600;

    protected override void OnCreated() => Fit();

    protected override void OnFrame() => Fit();

    private void Fit()
    {
        CanvasFitter fitter = SceneObject.Get<CanvasFitter>() ?? SceneObject.Add<CanvasFitter>();
        var reference = new Vector2(Screen.Width > Screen.Height ? MinLandscapeWidth : ShorterSide, ShorterSide);
        float match = Screen.Width / reference.X > Screen.Height / reference.Y ? 1 : 0;
        if (fitter.Reference == reference && fitter.Match == match)
            return;
        fitter.Reference = reference;
        fitter.Match = match;
    }
}
