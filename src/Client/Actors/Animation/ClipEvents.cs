using Engine.Animation;

namespace QUON.Common;

internal static class ClipEvents
{
    private const string Receiver = "AniEventNotify";
    private const float MinTime = 1e-4f;

    /// <summary>Adds an event at the start time and after every interval. Clips are shared assets, so the first registration wins.</summary>
    public static void AddRepeating(MotionClip clip, string animationName, float startTime, float interval)
    {
        bool repeats = interval > MinTime;
        if (clip.Events.Count > 0 || !(repeats || startTime > MinTime))
            return;
        for (float time = startTime; time < clip.Length; time = startTime + clip.Events.Count * interval)
        {
            clip.Events.Add(new ClipEvent(time, Receiver, animationName));
            if (!repeats)
                return;
        }
    }
}
