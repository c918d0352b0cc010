namespace Plugins.ORVKStageMailSDK;

/// <summary>The store's four kinds of lines in the mail log.</summary>
internal static class StoreLog
{
    public static void Info(string text) => ORVKMailSDKLog.Log(text, bDot: false);

    /// <summary>An info line that is also copied to the event log.</summary>
    public static void Event(string text) => ORVKMailSDKLog.Log(text, bDot: true);

    public static void Warning(string text) => ORVKMailSDKLog.LogWarning(text, bDot: false);

    /// <summary>An error line; it is also copied to the event log.</summary>
    public static void Error(string text) => ORVKMailSDKLog.LogError(text, showDebug: true, bDot: true);

    /// <summary>Runs the work, and logs an exception after the label instead of throwing it.</summary>
    public static void Catch(string label, Action work)
    {
        try
        {
            work();
        }
        catch (Exception e)
        {
            Error(label + e);
        }
    }
}
