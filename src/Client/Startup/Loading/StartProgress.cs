using Engine.Application;
using Engine.Scene;
using Engine.Ui;

/// <summary>
/// The progress that the player sees. Each step of a start reports its own from 0 to 1, and this bar joins them into one that only grows.
/// At other times it shows what the game reports.
/// </summary>
public sealed class StartProgress : StageBehaviour
{
    private const float SecondsToFill = 0.5f;

    // The share of the bar that is filled when a step ends. The version check, which comes first, reports up to 0.1 itself.
    private static readonly float[] ends = [0.1f, 0.12f, 0.2f, 0.25f, 0.9f, 1];
    private static StartProgress? current;

    public Slider? Bar;
    public Label? Percent;

    private Step step;
    private float reached, shown;
    private int shownPercent = -1;

    static StartProgress() => App.Ended += static () => current = null;

    internal enum Step
    {
        None,
        PrepareConfiguration,
        PrepareResources,
        UpdateConfiguration,
        UpdateResources,
        StartGame,
    }

    /// <summary>Enters the next step of a start, until the loading screen closes. Without a visible bar this does nothing.</summary>
    internal static void Begin(Step next)
    {
        if (current.OrNull() is not { IsActive: true } bar)
            return;
        bar.step = next;
        // At once, since the step may begin with a long frame.
        bar.Show(Math.Max(bar.shown, ends[(int)next - 1]));
        bar.Reach(bar.shown);
    }

    /// <summary>Sets the progress of the current step, from 0 to 1.</summary>
    internal static void Report(float progress)
    {
        if (current.OrNull() is not { step: not Step.None } bar)
            return;
        float start = ends[(int)bar.step - 1], end = ends[(int)bar.step];
        bar.Reach(start + (end - start) * Math.Clamp(progress, 0, 1));
    }

    protected override void OnCreated() => current = this;

    protected override void OnLateFrame() => Show(step == Step.None
        ? LoadingController.Instance?.GetProgressValue() ?? 0
        : Math.Min(reached, shown + Time.UnscaledDelta / SecondsToFill));

    protected override void OnDisabled()
    {
        (step, reached) = (Step.None, 0);
        Show(0);
    }

    private void Reach(float value)
    {
        if (value > reached)
            reached = value;
    }

    private void Show(float value)
    {
        shown = value;
        if (Bar != null)
            Bar.Value = value;
        int percent = (int)(value * 100);
        if (Percent == null || percent == shownPercent)
            return;
        shownPercent = percent;
        Percent.Text = $"{percent}%";
    }
}
