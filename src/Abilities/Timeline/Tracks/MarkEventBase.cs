namespace GAS.Runtime;

/// <summary>A timeline event that fires at a single frame.</summary>
public abstract class MarkEventBase : TrackEventBase;
