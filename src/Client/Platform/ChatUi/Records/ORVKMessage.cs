namespace Plugins.ORVKChatSDKV2.Android;

/// <summary>A chat message.</summary>
[Serializable]
public class ORVKMessage
{
    public string? channelId;
    public int channelType;
    public string? messageUuid;
    public string? sendUserId;
    public string? sendUserName;
    public int sendUserModType;
    public string? sendUserHeadUrl;
    public string? sendAllianceAlias;
    public string? recieverUserId;
    public int showType;
    public int gameType;
    public string? messageContent;
    public string? appExtra;
    public string? atUids;
    public string? translatedMessage;
    public string? originalLanguage;
    public string? translatedLanguage;
    public long sendLocalTime;

    public static ORVKMessage? fromJson(string? message) => JsonHelper.fromJson<ORVKMessage>(message);

    public static List<ORVKMessage>? fromJsonArray(string? message) => JsonHelper.getJsonArray<ORVKMessage>(message);
}
