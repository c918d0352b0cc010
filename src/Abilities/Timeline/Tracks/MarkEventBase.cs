namespace GAS.Runtime;

/// <summary>Something that happens at one frame.</summary>
public abstract class MarkEventBase : TrackEventBase;
