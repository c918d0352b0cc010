namespace KXSDK;

/// <summary>How a notification looks.</summary>
public enum NotificationStyle
{
    System = 0,
    Custom = 1,
}
