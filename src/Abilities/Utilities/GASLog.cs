namespace GAS.Runtime;

/// <summary>The ability system's own log lines. Build a text only while its switch is on: most of them belong to paths that run often.</summary>
public static class GASLog
{
    private const string Tag = "<color=#0BFFC5>[GAS]</color>";

    /// <summary>Switches all but <see cref="Formula"/>.</summary>
    public static bool IsLog;
    public static bool IsFormulaLog;

    static GASLog() => App.Ended += static () => IsLog = IsFormulaLog = false;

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

    /// <summary>How an entity is called in these lines.</summary>
    internal static string NameOf(AbilitySystemComponent? component) => component?.Name ?? "-";
}
