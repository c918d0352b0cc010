namespace Plugins.ORVKCommonDataSDK;

/// <summary>What a message tells of its sender.</summary>
[Serializable]
public sealed class BasicUserInfo
{
    public string? userId;
    public string? userName;
    public string? userAvatar;
    public long updateTime;
    public int roleType;
}
