namespace Plugins.ORVKCommonDataSDK;

[Serializable]
public sealed class UserStatus
{
    public long banToTime;
}
