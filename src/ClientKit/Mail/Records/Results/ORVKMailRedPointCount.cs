namespace Plugins.ORVKStageMailSDK;

/// <summary>Badge counts by name. For the game's own use; the SDK produces none.</summary>
public class ORVKMailRedPointCount
{
    public Dictionary<string, int>? param;

    /// <summary>Returns null for an empty or malformed text.</summary>
    public static ORVKMailRedPointCount? fromJson(string? message) => MailJson.ReadOrNull<ORVKMailRedPointCount>(message);
}
