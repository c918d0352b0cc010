/*
 * Describes one notification for SendLocalNotification; until set, strings are null, numbers are 0
 * and the style is System.
 */
using KXSDK.Common;

namespace KXSDK;

/// <summary>A local notification, scheduled on the device without a server.</summary>
public class KXNotification : KVObject
{
    public string? ChannelId { get; set; }
    public string? ChannelName { get; set; }
    public string? ChannelDesc { get; set; }
    public int Id { get; set; }
    public string? ShortcutId { get; set; }
    public string? Title { get; set; }
    public string? Subtitle { get; set; }
    public string? Body { get; set; }
    public string? Data { get; set; }
    public string? ImageUrl { get; set; }
    public string? Sound { get; set; }
    /// <summary>
    /// An int of milliseconds ends at 2,147,483,647, so the longest delay is about 24.8 days.
    /// </summary>
    public int DelayMs { get; set; }
    public int IntervalMs { get; set; }
    public NotificationStyle Style { get; set; }
}
