using System.Globalization;
using Engine.Application;

namespace Plugins.ORVKPictureSDK;

/// <summary>The picture upload SDK's log. Silent until <see cref="EnableLog"/> turns it on.</summary>
public static class ORVKPictureSDKLog
{
    public const string TAG = "ORVKPictureSDK";

    private static bool enableLog;

    static ORVKPictureSDKLog() => App.Ended += static () => enableLog = false;

    public static void EnableLog(bool b) => enableLog = b;

    public static void Log(string str)
    {
        if (enableLog)
            Engine.Application.Log.Info(Line(str));
    }

    public static void Error(string str)
    {
        if (enableLog)
            Engine.Application.Log.Error(Line(str));
    }

    private static string Line(string text) => $"[{Time.UtcNow.ToLocalTime().ToString("HH:mm:ss.fffffff", CultureInfo.InvariantCulture)}]-[{TAG}]:{text}";
}
