namespace GAS.Runtime;

/// <summary>Something on a timeline.</summary>
public abstract class TrackEventBase
{
    public int startFrame;
    public UnlockConditionContainer unlockConditions = UnlockConditionContainer.CreateDefault();
}
