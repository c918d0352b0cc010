namespace Plugins.ORVKCommonDataSDK;

/// <summary>The "commondata" section of the configuration.</summary>
[Serializable]
public sealed class CommDataConfig
{
    public HeadPicInfo? headPicInfo;
    public string? serverApiSecret;
    public string? serverApiUrl;
    public string? webSocketUrl;
    public WxMiniGame? wxMiniGame;
    public int hideTranslateButton;
    public Dictionary<string, float>? headIconScale;
    public ErrorConfig? errorConfig;
    public Dictionary<string, string>? cdnImageUpdateMap;
    public string? destroyedPlayerNameDialogId;
    public string? destroyedPlayerHeadIconUrl;
    public string? localizationResourceMd5;
    public string? localizationResourceUrl;
    public int localizationResourceVersion;
}

[Serializable]
public sealed class HeadPicInfo
{
    public string? originalUrlPrefix;
    public string? thumbnailUrlPrefix;
}

[Serializable]
public sealed class WxMiniGame
{
    public string? fontFileUrl;
}

/// <summary>The URL, MD5 and version of the table that maps error codes to messages.</summary>
[Serializable]
public sealed class ErrorConfig
{
    public string? md5;
    public string? url;
    public int version;
}
