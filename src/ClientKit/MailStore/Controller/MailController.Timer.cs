using Engine.Application;

namespace Plugins.ORVKStageMailSDK;

internal sealed partial class MailController
{
    private const long TimerStepMilliseconds = 500;

    /// <summary>Milliseconds of frame time since the start.</summary>
    public long mLogic_500Milli;
    /// <summary>Milliseconds of frame time that the mail clock has not been given yet.</summary>
    public long mLogic_UTCTimeUpdate;

    private float carriedMilliseconds;

    /// <summary>The frame timer; the facade calls it once a frame.</summary>
    public void UpdateLogic()
    {
        long elapsed = TakeFrameMilliseconds();
        mLogic_500Milli += elapsed;
        if (mLogic_500Milli >= TimerStepMilliseconds)
            CheckStatisticsTimeout();
        mLogic_UTCTimeUpdate += elapsed;
        if (mLogic_UTCTimeUpdate >= TimerStepMilliseconds)
            TimeHelper.UpdateClientNowUTC(mLogic_UTCTimeUpdate);
    }

    public void ClearUTCTimeUpdate() => mLogic_UTCTimeUpdate = 0;

    private void ResetFrameTimer()
    {
        mLogic_500Milli = 0;
        mLogic_UTCTimeUpdate = 0;
    }

    private long TakeFrameMilliseconds()
    {
        float frame = Time.Delta * 1000f / Time.Scale;
        if (!float.IsFinite(frame))
            return 0;
        // Without the carry the clock would run 4 % slow at 60 frames a second and stand still above 1000.
        frame += carriedMilliseconds;
        long whole = (long)frame;
        carriedMilliseconds = frame - whole;
        return whole;
    }
}
