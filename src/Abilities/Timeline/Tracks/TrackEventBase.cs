namespace GAS.Runtime;

/// <summary>A mark or a clip on a timeline.</summary>
public abstract class TrackEventBase
{
    public int startFrame;
    public UnlockConditionContainer unlockConditions = UnlockConditionContainer.CreateDefault();
}
