namespace Plugins.ORVKStageMailSDK;

/// <summary>The outcome of changing a mail's game-defined data.</summary>
public class ORVKModifyUserdataResult
{
    public string? mailId;
    public string? userdata;
    public bool result;

    /// <summary>Returns null for an empty or malformed text.</summary>
    public static ORVKModifyUserdataResult? fromJson(string? message) => MailJson.ReadOrNull<ORVKModifyUserdataResult>(message);
}
