/*
 * Passes notification requests straight to the current platform, and stores the two callbacks in
 * KXInternal, from where they are invoked later. Each callback has a single slot, so the last
 * handler set is the one that counts. Channel ids are the exception to plain forwarding: the
 * platform returns them as JSON, which is converted to a list here.
 */
using KXSDK.Common;
using KXSDK.Internal;

namespace KXSDK.Interface;

/// <summary>Push and local notifications. Handlers are invoked on the main thread.</summary>
public static class KXSDK_Push
{
    /// <summary>Sets the handler that receives the device's push token, replacing the previous one.</summary>
    public static void AddPushDeviceTokenHandler(this QuonSDK sdk, Action<string>? handler)
    {
        // Stored before the platform call, so that a token reported during registration already
        // finds its handler.
        KXInternal.PushDeviceTokenHandler = handler;
        KXInternal.Platform.AddPushDeviceTokenHandler();
    }

    /// <summary>
    /// Passing null clears the stored handler, but the platform's registration call is still made.
    /// </summary>
    public static void AddRecvNotificationHandler(this QuonSDK sdk, Action<NotificationData>? handler)
    {
        KXInternal.RecvNotificationHandler = handler;
        KXInternal.Platform.AddRecvNotificationHandler();
    }

    /// <summary>Dismisses notifications that are already shown.</summary>
    public static void ClearNotifications(this QuonSDK sdk, int[] ids) => KXInternal.Platform.ClearNotifications(ids);

    public static void ClearAllNotifications(this QuonSDK sdk) => KXInternal.Platform.ClearAllNotifications();

    /// <summary>Cancels scheduled notifications that haven't been shown yet.</summary>
    public static void CancelPendingNotifications(this QuonSDK sdk, int[] ids) => KXInternal.Platform.CancelPendingNotifications(ids);

    public static void CancelAllPendingNotifications(this QuonSDK sdk) => KXInternal.Platform.CancelAllPendingNotifications();

    public static void SendLocalNotification(this QuonSDK sdk, KXNotification notification) => KXInternal.Platform.SendLocalNotification(notification);

    public static void CreateNotificationChannel(this QuonSDK sdk, KXNotificationChannel channel) => KXInternal.Platform.CreateNotificationChannel(channel);

    public static List<string> GetNotificationChannelIds(this QuonSDK sdk)
    {
        // If the JSON holds anything but an array, the cast gives null and the empty list takes
        // over, so callers never get null.
        var ids = KXJson.Read(KXInternal.Platform.GetNotificationChannelIds()) as List<object?> ?? [];
        // Converts one to one and keeps the order: three elements give three strings, with "" for
        // an element that has no text.
        return ids.ConvertAll(static id => KXJson.Text(id) ?? "");
    }

    public static void OpenNotificationChannelSetting(this QuonSDK sdk, string channelId) => KXInternal.Platform.OpenNotificationChannelSetting(channelId);

    public static void DeleteNotificationChannel(this QuonSDK sdk, string channelId) => KXInternal.Platform.DeleteNotificationChannel(channelId);

    public static void DeleteNotificationChannelGroup(this QuonSDK sdk, string groupId) => KXInternal.Platform.DeleteNotificationChannelGroup(groupId);
}
