using KXSDK.Common;
using KXSDK.Internal;

namespace KXSDK.Interface;

/// <summary>Analytics events and crash report metadata.</summary>
public static class KXSDK_Event
{
    public static void TraceEvent(this QuonSDK sdk, KXReportType reportType, string eventName, Dictionary<string, object?>? payload) =>
        KXInternal.Platform.TraceEvent(reportType, eventName, payload);

    /// <summary>Returns the attributes attached to every report of this type, or null if the native side's reply isn't a JSON object.</summary>
    public static Dictionary<string, object?>? GetReportBaseAttributes(this QuonSDK sdk, KXReportType reportType)
    {
        string? text = KXInternal.Platform.GetReportBaseAttributes(reportType);
        return string.IsNullOrEmpty(text) ? [] : KXJson.ReadObject(text);
    }

    /// <summary>Requests the attributes attached to every report of this type. The handler is invoked later, on the main thread.</summary>
    public static void GetReportBaseAttributes(this QuonSDK sdk, KXReportType reportType, Action<Dictionary<string, object?>?>? handler)
    {
        KXInternal.AttributesHandler = handler;
        KXInternal.Platform.GetBaseAttributes(reportType);
    }

    /// <summary>Sets key-value pairs that the native side adds to crash reports.</summary>
    public static void SetCrashlyticsCustomKeys(this QuonSDK sdk, Dictionary<string, object?>? properties) =>
        KXInternal.Platform.SetCrashlyticsCustomKeys(KXJson.Write(properties));
}
