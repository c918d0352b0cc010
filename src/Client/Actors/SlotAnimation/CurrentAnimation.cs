namespace SlotAnimUtil;

/// <summary>The latest request of a <see cref="SlotAnimControl"/> and its clip.</summary>
public struct CurrentAnimation(CurrentAnimation other)
{
    public AnimationInfo? info = other.info;
    public PlayAnimationParameter param = other.param;

    /// <summary>True when the clip is there or on its way.</summary>
    public readonly bool IsValid => info is not null && (info.clip != null || IsLoading || info.loadStatus == AnimationInfo.LOAD_STATUS.SUCCESS);

    public readonly bool IsInvalid => !IsValid;

    public readonly bool IsLoading => info?.loadStatus == AnimationInfo.LOAD_STATUS.LOADING;

    public readonly bool IsLooping => info?.clip != null && info.clip.Loops;

    public void Clear()
    {
        info = null;
        param.Clear();
    }
}
