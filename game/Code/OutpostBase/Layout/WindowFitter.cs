using Engine.Application;

namespace Outpost;

/// <summary>Scales the canvas so that the window's shorter side is always 1080 units long.</summary>
public sealed class WindowFitter : StageBehaviour
{
    private const float ShorterSide = 1080;

    protected override void OnCreated() => Fit();

    protected override void OnFrame() => Fit();

    private void Fit()
    {
        CanvasFitter fitter = SceneObject.Get<CanvasFitter>() ?? SceneObject.Add<CanvasFitter>();
        float match = Screen.Width > Screen.Height ? 1 : 0;
        if (fitter.Reference.X == ShorterSide && fitter.Match == match)
            return;
        fitter.Reference = new(ShorterSide, ShorterSide);
        fitter.Match = match;
    }
}
