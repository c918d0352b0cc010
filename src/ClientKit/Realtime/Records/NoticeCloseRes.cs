namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The server's notice that it is closing the session, with the reason.</summary>
[Serializable]
public class NoticeCloseRes
{
    public string? appid;
    public string? uid;
    public string? reason;
}
