using System.Collections;
using Engine.Application;
using Engine.Scene;
using Engine.Ui;

/// <summary>A marquee: scrolls a text from right to left through its parent's rectangle.</summary>
public class ScrollText : StageBehaviour
{
    private const float UsualSpeed = 50;

    /// <summary>Seconds before scrolling starts.</summary>
    public float delay;
    /// <summary>A tag for the caller's own use.</summary>
    public string? key;
    /// <summary>Whether the text starts beyond the right edge instead of at the left edge.</summary>
    public bool initialRight;
    public bool loop = true;
    /// <summary>Units per second.</summary>
    public float speed = UsualSpeed;
    /// <summary>Invoked when a non-looping text has scrolled out, and then cleared.</summary>
    public Action? onComplete;

    private Routine? starting;
    // From BeginMove until the delay is over. Hiding the text stops the routine, and showing it starts over.
    private bool isStarting;
    private UiRectangle? rectangle;

    public bool enableMove { get; set; }

    /// <summary>The x position at which the text has completely left the view.</summary>
    public float leftX => rectTrans is { } text ? (text.Transform.Parent?.SceneObject.Get<ClipRectangle>()?.Padding.X ?? 0) - text.Rect.Width : 0;

    /// <summary>The x position at which the text enters the view.</summary>
    public float rightX => rectTrans?.Transform.Parent?.SceneObject is { } view
        ? (view.Get<UiRectangle>()?.Rect.Width ?? 0) - (view.Get<ClipRectangle>()?.Padding.Z ?? 0)
        : 0;

    public Vector2 position => rectTrans?.AnchoredPosition ?? default;

    public UiRectangle? rectTrans => rectangle.OrNull() ?? (rectangle = SceneObject.Get<UiRectangle>());

    public void BeginMove(bool initialRight, float delay, float speed, bool loop, Action? onComplete, string? key)
    {
        this.initialRight = initialRight;
        this.loop = loop;
        this.onComplete = onComplete;
        this.key = key;
        this.speed = speed > 0 ? speed : UsualSpeed;
        this.delay = Math.Max(delay, 0);
        enableMove = false;
        Start();
    }

    protected override void OnEnabled()
    {
        if (isStarting && starting is not { IsRunning: true })
            Start();
    }

    protected override void OnFrame()
    {
        if (!enableMove || rectTrans is not { } text)
            return;
        float x = text.AnchoredPosition.X - speed * Time.Delta;
        if (x < leftX && !loop)
        {
            OnMoveEnd();
            return;
        }

        text.AnchoredPosition = text.AnchoredPosition with { X = x < leftX ? rightX : x };
    }

    /// <summary>Starts scrolling; on an inactive object, defers that to OnEnabled.</summary>
    private void Start()
    {
        isStarting = true;
        if (SceneObject.ActiveInTree)
            RestartRoutine(ref starting, Begin());
    }

    private IEnumerator Begin()
    {
        if (rectTrans is not { } text || text.Transform.Parent?.SceneObject is not { } view)
            yield break;
        text.AnchorMin = text.AnchorMax = text.Pivot = new(0, 0.5f);
        text.AnchoredPosition = text.AnchoredPosition with { X = initialRight ? rightX : view.Get<ClipRectangle>()?.Padding.X ?? 0 };
        if (SceneObject.Get<FitContent>() is { } fitter)
            fitter.FitWidthNow();
        yield return null;

        if (delay > 0)
            yield return Wait.Seconds(delay);
        isStarting = false;
        enableMove = true;
    }

    private void OnMoveEnd()
    {
        enableMove = false;
        Callbacks.RunOnce(ref onComplete);
    }
}
