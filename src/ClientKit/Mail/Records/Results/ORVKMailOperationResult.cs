namespace Plugins.ORVKStageMailSDK;

/// <summary>The outcome of a read, delete or lock operation. For the game's own use; the SDK produces none.</summary>
public class ORVKMailOperationResult
{
    public int scope;
    public int[]? mailTypes;
    public string[]? mailIds;
    public bool result;
    public bool isUnlock;

    /// <summary>Returns null for an empty or malformed text.</summary>
    public static ORVKMailOperationResult? fromJson(string? message) => MailJson.ReadOrNull<ORVKMailOperationResult>(message);
}
