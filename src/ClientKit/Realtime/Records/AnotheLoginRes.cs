namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The account has logged in elsewhere.</summary>
[Serializable]
public class AnotheLoginRes
{
    public string? appid;
    public string? uid;
}
