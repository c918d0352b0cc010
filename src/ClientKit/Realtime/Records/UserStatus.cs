namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>A user's ban status.</summary>
[Serializable]
public class UserStatus
{
    public long banToTime;
}
