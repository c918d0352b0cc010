using Engine.Application;
using Engine.Scene;
using Engine.Ui;

/// <summary>Anchors a panel to the screen's safe area.</summary>
public class FitSafeArea : StageBehaviour
{
    /// <summary>The safe area's left edge in pixels. The following fields hold its right edge and its normalized corners.</summary>
    public static int offsetLX;
    public static int offsetRX;
    public static Vector2 anchorMin;
    public static Vector2 anchorMax;

    private const float Band = 0.025f;

    static FitSafeArea() => App.Ended += static () =>
    {
        offsetLX = offsetRX = 0;
        anchorMin = anchorMax = default;
    };

    protected override void OnCreated()
    {
        Rect area = GetScreenSafeArea();
        var screen = new Vector2(Screen.Width, Screen.Height);
        offsetLX = (int)area.X;
        offsetRX = (int)(area.X + area.Width);
        anchorMin = new Vector2(area.X, area.Y) / screen;
        anchorMax = new Vector2(area.X + area.Width, area.Y + area.Height) / screen;
    }

    protected override void OnStarted()
    {
        if (SceneObject.Get<UiRectangle>() is not { } panel)
            return;
        panel.AnchorMin = anchorMin;
        panel.AnchorMax = anchorMax;
    }

    /// <summary>The safe area in pixels: the screen without a narrow band at the top and bottom.</summary>
    protected virtual Rect GetScreenSafeArea() => new(0, Band * Screen.Height, Screen.Width, (1 - 2 * Band) * Screen.Height);
}
