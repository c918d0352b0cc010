namespace Plugins.ORVKStageMailSDK;

/// <summary>One mail from the local store.</summary>
public class ORVKMailDataResult
{
    public ORVKMailData? data;

    /// <summary>Returns null for an empty or malformed text.</summary>
    public static ORVKMailDataResult? fromJson(string? message) => MailJson.ReadOrNull<ORVKMailDataResult>(message);
}
