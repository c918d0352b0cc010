namespace GAS.Runtime;

/// <summary>The ability system's debug log. Check <see cref="IsLog"/> before building a message, since most callers are on hot paths.</summary>
public static class GASLog
{
    private const string Tag = "<color=#0BFFC5>[GAS]</color>";

    /// <summary>Enables all methods except <see cref="Formula"/>, which has its own switch.</summary>
    public static bool IsLog;
    public static bool IsFormulaLog;

    static GASLog() => App.Ended += static () =>
    {
        IsLog = false;
        IsFormulaLog = false;
    };

    public static void Info(string msg)
    {
        if (IsLog)
            Log.Info(Tag + msg);
    }

    public static void Warning(string msg)
    {
        if (IsLog)
            Log.Warning(Tag + msg);
    }

    public static void Error(string msg)
    {
        if (IsLog)
            Log.Error(Tag + msg);
    }

    public static void Formula(string msg)
    {
        if (IsFormulaLog)
            Log.Info(Tag + msg);
    }

    /// <summary>The entity's name for log messages, or "-" for null.</summary>
    internal static string NameOf(AbilitySystemComponent? component) => component?.Name ?? "-";
}
