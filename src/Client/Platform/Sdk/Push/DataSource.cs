namespace KXSDK;

/// <summary>Where a received notification comes from.</summary>
public enum DataSource
{
    ClickNotification = 1,
    AiHelp = 2,
    Chat = 3,
}
