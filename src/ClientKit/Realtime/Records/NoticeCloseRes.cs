namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The service closes the session, and why.</summary>
[Serializable]
public class NoticeCloseRes
{
    public string? appid;
    public string? uid;
    public string? reason;
}
