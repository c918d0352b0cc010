namespace GAS.Runtime;

/// <summary>One row of a timeline.</summary>
[Stored]
public class TrackDataBase
{
    public string trackName = "";

    /// <summary>For tools: puts the track into the asset's list of its kind.</summary>
    public virtual void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) { }

    /// <summary>For tools: names a new track.</summary>
    public virtual void DefaultInit() { }
}

/// <summary>Something on a timeline.</summary>
public abstract class TrackEventBase
{
    public int startFrame;
    public UnlockConditionContainer unlockConditions = UnlockConditionContainer.CreateDefault();
}

/// <summary>Something that happens at one frame.</summary>
public abstract class MarkEventBase : TrackEventBase;

/// <summary>Something that lasts from its start frame to its end frame, both included.</summary>
public abstract class ClipEventBase : TrackEventBase
{
    public int durationFrame;

    public int EndFrame => startFrame + durationFrame;
}
