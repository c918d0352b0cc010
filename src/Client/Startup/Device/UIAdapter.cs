using Engine.Application;
using Engine.Scene;
using Engine.Ui;
using Open.Tools;

/// <summary>A component for full-screen panels: keeps them below the notch, and notifies the game when they cover the 3D view or the HUD.</summary>
public class UIAdapter : StageBehaviour
{
    // The game must set these before such a panel is enabled.
    public static Action<string>? AddFullScreenUIAction, DelFullScreenUIAction, AddHideHudUIScreenUIAction, DelHideHudUIScreenUIAction;

    /// <summary>True if the panel covers the 3D view.</summary>
    public bool isHide3dCamera;
    public bool isConsiderSafeArea = true;
    public bool isHideHudUI;
    /// <summary>The panel's own rectangle.</summary>
    public UiRectangle? rect;

    private static CanvasFitter? scaler;
    private static Vector2 offsetMin, offsetMax;
    private static bool isInitialized;
    private static float sRatio;

    static UIAdapter() => App.Ended += static () =>
    {
        AddFullScreenUIAction = DelFullScreenUIAction = AddHideHudUIScreenUIAction = DelHideHudUIScreenUIAction = null;
        scaler = null;
        isInitialized = false;
        sRatio = 0;
        offsetMin = default;
        offsetMax = default;
    };

    /// <summary>The edge offsets of a full-screen panel, in canvas units. Zero until a canvas exists.</summary>
    internal static (Vector2 Min, Vector2 Max) Offsets()
    {
        if (!isInitialized)
            Measure();
        return (offsetMin, offsetMax);
    }

    protected override void OnCreated()
    {
        if (!isConsiderSafeArea || rect == null)
            return;
        var (min, max) = Offsets();
        if (isInitialized)
            (rect.EdgeMin, rect.EdgeMax) = (min, max);
    }

    protected override void OnEnabled()
    {
        if (isHide3dCamera)
            AddFullScreenUIAction!(SceneObject.Name);
        else if (isHideHudUI)
            AddHideHudUIScreenUIAction!(SceneObject.Name);
    }

    protected override void OnDisabled()
    {
        if (isHide3dCamera)
            DelFullScreenUIAction!(SceneObject.Name);
        else if (isHideHudUI)
            DelHideHudUIScreenUIAction!(SceneObject.Name);
    }

    private static void Measure()
    {
        if (scaler == null)
            scaler = SceneObject.FindFirst<CanvasFitter>();
        if (scaler == null)
            return;
        float screenWidth = Screen.Width, screenHeight = Screen.Height, match = scaler.Match;
        Vector2 reference = scaler.Reference;
        float canvasWidth = reference.X * (1 - match) + reference.Y * screenWidth / screenHeight * match;
        float canvasHeight = match * reference.Y - reference.X * screenHeight / screenWidth * (match - 1);
        sRatio = match * reference.Y / screenHeight - reference.X * (match - 1) / screenWidth;
        offsetMin = Vector2.Zero;
        offsetMax = new(sRatio * screenWidth - (int)canvasWidth, (screenHeight - StageTools.GetOffsetSafeArea()) * sRatio - (int)canvasHeight);
        isInitialized = true;
    }
}
