using Engine.Animation;

namespace SlotAnimUtil;

/// <summary>A clip that a <see cref="SlotAnimControl"/> knows by name.</summary>
public class AnimationInfo
{
    public string name = "";
    public MotionClip? clip;
    /// <summary>The key under which the game code loads the clip.</summary>
    public string resourceName = "";
    public LOAD_STATUS loadStatus;
    /// <summary>The slot that holds the clip, if any.</summary>
    public State? state;
    /// <summary>The game time of the last play, in seconds.</summary>
    public float accessTime;

    public enum LOAD_STATUS
    {
        NONE = 0,
        LOADING = 1,
        SUCCESS = 2,
        FAILED = 3,
    }

    public void Clear()
    {
        name = "";
        clip = null;
        resourceName = "";
        loadStatus = LOAD_STATUS.NONE;
        state = null;
        accessTime = 0;
    }

    internal void SetClip(MotionClip? loaded)
    {
        clip = loaded;
        loadStatus = loaded != null ? LOAD_STATUS.SUCCESS : LOAD_STATUS.FAILED;
    }
}
