namespace Plugins.ORVKChatSDKV2.Android;

/// <summary>Where in the chat the player clicked.</summary>
[Serializable]
public class ORVKClickExtraInfo
{
    public int fromServerId;
    public int channelType;
    public string? channelId;
    public string? sdkParams;

    public static ORVKClickExtraInfo? fromJson(string? message) => JsonHelper.fromJson<ORVKClickExtraInfo>(message);
}
