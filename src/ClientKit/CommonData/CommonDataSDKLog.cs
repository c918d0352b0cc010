using Engine.Application;
using Plugins.OrvkUtilSDK;
using EngineLog = Engine.Application.Log;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>Writes to <see cref="ORVKUtilSDKLog"/> under the common-data SDK's package name.</summary>
public static class CommonDataSDKLog
{
    public const string PACKAGE_NAME = CommonDataConstant.COMMONDATASDK_PACKAGE_NAME;

    public static void Log(string? tag, string? message) => ORVKUtilSDKLog.Log(PACKAGE_NAME, tag, message);

    public static void Log(string? tag, object? message) => Log(tag, message?.ToString());

    public static void Warn(string? tag, string? message) => ORVKUtilSDKLog.Warn(PACKAGE_NAME, tag, message);

    public static void Warn(string? tag, object? message) => Warn(tag, message?.ToString());

    public static void Error(string? tag, string? message) => ORVKUtilSDKLog.Error(PACKAGE_NAME, tag, message);

    public static void Error(string? tag, object? message) => Error(tag, message?.ToString());

    public static void SetLogLevel(ORVKUtilSDKLog.LogLevel logLevel) => ORVKUtilSDKLog.SetLogLevel(PACKAGE_NAME, logLevel);

    public static void EnableFileLog(bool enableFileLog) => ORVKUtilSDKLog.OpenFileLog(PACKAGE_NAME, enableFileLog);

    /// <summary>Does nothing; use <see cref="ORVKUtilSDKLog.EnableConsoleLog"/>.</summary>
    public static void EnableConsoleLog(bool enable)
    {
    }

    /// <summary>Warns on the console, even if this log is off, that a service can't be used.</summary>
    /// <param name="answer">What the service sent, or an error message.</param>
    internal static void WarnOfService(string url, string? answer)
    {
        const int maxLength = 200;
        string cause = Secrets.Mask(answer);
        EngineLog.Warning($"{url.TrimEnd('?')} can't be used: {(cause.Length > maxLength ? cause[..maxLength] + "…" : cause)}");
    }
}
