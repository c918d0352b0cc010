namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The server's notice that the account has logged in elsewhere.</summary>
[Serializable]
public class AnotheLoginRes
{
    public string? appid;
    public string? uid;
}
