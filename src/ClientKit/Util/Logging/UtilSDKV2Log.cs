/*
 * Forwards to ORVKUtilSDKLog with a fixed package name, so level and outputs set here affect only
 * that package. Console output must be enabled on ORVKUtilSDKLog directly, with PACKAGE_NAME.
 */
namespace Plugins.OrvkUtilSDK;

/// <summary>Writes to <see cref="ORVKUtilSDKLog"/> under the util SDK's package name.</summary>
public static class UtilSDKV2Log
{
    public const string PACKAGE_NAME = "com.pluv.clientshared.orvkstageutilsdk";

    public static void SetLogLevel(ORVKUtilSDKLog.LogLevel logLevel) => ORVKUtilSDKLog.SetLogLevel(PACKAGE_NAME, logLevel);

    public static void EnableFileLog(bool enableFileLog) => ORVKUtilSDKLog.OpenFileLog(PACKAGE_NAME, enableFileLog);

    /// <summary>Does nothing; use <see cref="ORVKUtilSDKLog.EnableConsoleLog"/>.</summary>
    public static void EnableConsoleLog(bool enable)
    {
    }

    /// <summary>
    /// Without a minimum level, one enabled output is enough. With the minimum at INFO (2), LOG (1)
    /// falls below it and this is false.
    /// </summary>
    internal static bool IsLogEnabled => ORVKUtilSDKLog.IsEnabled(PACKAGE_NAME, ORVKUtilSDKLog.LogLevel.LOG);

    internal static void Log(string TAG, string message) => ORVKUtilSDKLog.Log(PACKAGE_NAME, TAG, message);

    internal static void Warn(string TAG, string message) => ORVKUtilSDKLog.Warn(PACKAGE_NAME, TAG, message);

    internal static void Error(string TAG, string message) => ORVKUtilSDKLog.Error(PACKAGE_NAME, TAG, message);
}
