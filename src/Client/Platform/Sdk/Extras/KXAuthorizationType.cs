namespace KXSDK;

/// <summary>What the player may allow.</summary>
public enum KXAuthorizationType
{
    Tracking = 0,
    Notification = 1,
    Microphone = 2,
    Camera = 3,
}
