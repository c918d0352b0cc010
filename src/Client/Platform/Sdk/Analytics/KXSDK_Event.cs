using KXSDK.Common;
using KXSDK.Internal;

namespace KXSDK.Interface;

/// <summary>Reports what happens in the game.</summary>
public static class KXSDK_Event
{
    public static void TraceEvent(this QuonSDK sdk, KXReportType reportType, string eventName, Dictionary<string, object?>? payload) =>
        KXInternal.Platform.TraceEvent(reportType, eventName, payload);

    /// <summary>What every report of a kind carries. Null when the native side's answer can't be read.</summary>
    public static Dictionary<string, object?>? GetReportBaseAttributes(this QuonSDK sdk, KXReportType reportType)
    {
        string? text = KXInternal.Platform.GetReportBaseAttributes(reportType);
        return string.IsNullOrEmpty(text) ? [] : KXJson.ReadObject(text);
    }

    /// <summary>The same, answered later.</summary>
    public static void GetReportBaseAttributes(this QuonSDK sdk, KXReportType reportType, Action<Dictionary<string, object?>?>? handler)
    {
        KXInternal.AttributesHandler = handler;
        KXInternal.Platform.GetBaseAttributes(reportType);
    }

    /// <summary>What the native side adds to its crash reports.</summary>
    public static void SetCrashlyticsCustomKeys(this QuonSDK sdk, Dictionary<string, object?>? properties) =>
        KXInternal.Platform.SetCrashlyticsCustomKeys(KXJson.Write(properties));
}
