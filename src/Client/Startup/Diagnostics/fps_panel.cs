/*
 * Counts the calls of UpdateFpsInfo and, once at least half a second has passed, writes the
 * average rate to the label, coloured by its height, and starts a new interval. OnStarted begins
 * the first interval and hides the label.
 */
using Engine.Application;
using Engine.Scene;
using Engine.Ui;

/// <summary>Shows the frame rate. Its scene must activate the label and invoke UpdateFpsInfo by name in every frame.</summary>
public class fps_panel : StageBehaviour
{
    private const float Interval = 0.5f;

    private static readonly Color green = new(0, 1, 0, 1), yellow = new(1, 0.92156863f, 0.015686275f, 1), red = new(1, 0, 0, 1);

    public Label? mFPSText;

    private float mStatisticsTime;
    private int mFrameCnt;

    protected override void OnStarted()
    {
        mStatisticsTime = Time.Real;
        if (mFPSText == null)
            return;
        mFPSText.Text = "";
        mFPSText.SceneObject.Active = false;
    }

    [System.Diagnostics.CodeAnalysis.SuppressMessage("Style", "IDE0051", Justification = "Invoked by name.")]
    private void UpdateFpsInfo()
    {
        if (mFPSText == null)
            return;
        mFrameCnt++;
        float now = Time.Real, passed = now - mStatisticsTime;
        if (passed < Interval)
            return;
        // Divides by the time that really passed, which can exceed Interval, and cuts off the
        // fraction: 15 frames in 0.51 seconds are 29.4, shown as 29 in green.
        int rate = (int)(mFrameCnt / passed);
        mFPSText.Text = $"FPS:{rate}";
        mFPSText.Color = rate >= 25 ? green : rate >= 18 ? yellow : red;
        (mStatisticsTime, mFrameCnt) = (now, 0);
    }
}
