using Engine.Scene;

namespace Plugins.ORVKCommonDataSDK;

public sealed class Bes : StageBehaviour
{
    [Serializable]
    public sealed class BasicUserInfo
    {
        public string? userId;
        public string? userName;
        public string? userAvatar;
        public long updateTime;
    }
}
