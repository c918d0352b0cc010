/*
 * Carries one notification to the handler set with AddRecvNotificationHandler; From tells its
 * source.
 */
using KXSDK.Common;

namespace KXSDK;

/// <summary>A received notification.</summary>
public class NotificationData : KVObject
{
    public DataSource From { get; set; }
    public string? Title { get; set; }
    public string? Body { get; set; }
    public string? AvatarUrl { get; set; }
    public string? Data { get; set; }
}
