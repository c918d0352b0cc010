namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>What a user may do.</summary>
[Serializable]
public class UserStatus
{
    public long banToTime;
}
