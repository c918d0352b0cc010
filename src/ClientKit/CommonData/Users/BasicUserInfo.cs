namespace Plugins.ORVKCommonDataSDK;

/// <summary>The sender details attached to a message.</summary>
[Serializable]
public sealed class BasicUserInfo
{
    public string? userId;
    public string? userName;
    public string? userAvatar;
    public long updateTime;
    public int roleType;
}
