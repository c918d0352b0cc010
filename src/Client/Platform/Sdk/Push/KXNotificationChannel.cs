using KXSDK.Common;

namespace KXSDK;

/// <summary>A category of notifications that the player can turn on or off separately.</summary>
public class KXNotificationChannel : KVObject
{
    public string? ChannelId { get; set; }
    public string? ChannelName { get; set; }
    public string? ChannelDesc { get; set; }
    public bool Lights { get; set; }
    public bool Vibrate { get; set; }
    public string? Sound { get; set; }
    public string? GroupId { get; set; }
    public string? GroupName { get; set; }
}
