namespace SlotAnimUtil;

/// <summary>When an animation raises events, in seconds of its clip.</summary>
public struct AnimationEventInfo(string aniName, float eventStartTime, float eventLoopInterval)
{
    public string aniName = aniName;
    public float eventStartTime = eventStartTime;
    public float eventLoopInterval = eventLoopInterval;
}
