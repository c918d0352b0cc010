namespace Plugins.ORVKStageMailSDK;

/// <summary>One event-log entry as it is sent.</summary>
public class DotLogFormat
{
    public string? mLogTag { get; set; }

    /// <summary>A running number, set when the entry is posted.</summary>
    public long mLogIndex { get; set; }

    public string? mLogInfo { get; set; }
}
