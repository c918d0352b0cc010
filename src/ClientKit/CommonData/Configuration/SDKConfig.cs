namespace Plugins.ORVKCommonDataSDK;

/// <summary>The remote configuration, split into one raw JSON string per module.</summary>
public sealed class SDKConfig
{
    public string? userInfo = "";
    public string? mailConfig = "";
    public string? ChatConfig = "";
    public string? sourceString = "";
    public string? community = "";
    public string? pictureConfig = "";
    public string? friendConfig = "";
    public string? commondataConfig = "";
    public string? netConfig;
    public CommDataConfig? commonDataConfigObj;

    public string? GetChat() => ChatConfig;

    public string? GetMail() => mailConfig;

    public string? GetCommunity() => community;

    public string? GetPictureLoadConfig() => pictureConfig;

    public string? GetCommonDataConfig() => commondataConfig;

    public string? GetFriendConfig() => friendConfig;

    public string GetwebSocketUrl() => DomainConfigV2.GET_WEBSOCKET_URL;
}
