/*
 * Carries the options that ShowFAQs passes to the platform; ServiceChannel starts as 0, which is
 * not a named member of its enum.
 */
namespace KXSDK;

/// <summary>Options for opening the FAQ.</summary>
public class AttachParams
{
    public string? EntranceId { get; set; }
    public string? WelcomeMessage { get; set; }
    public string[]? Tags { get; set; }
    public Dictionary<string, object?>? CustomData { get; set; }
    public ServiceChannel ServiceChannel { get; set; }

    /// <summary>
    /// Tags and CustomData print as type names, not contents.
    /// </summary>
    public override string ToString() =>
        $"AttachParams{{EntranceId={EntranceId}, WelcomeMessage={WelcomeMessage}, Tags={Tags}, CustomData={CustomData}, ServiceChannel={ServiceChannel}}}";
}
