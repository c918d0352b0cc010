namespace LogConsole;

/// <summary>The markers that the log console recognizes in a log line.</summary>
public static class LogConsoleDefine
{
    public const string LuaPrintString = "Runebook.Util:Log";
    /// <summary>The line number of a link that selects an object.</summary>
    public const int ObjectLineDefine = -9999;
    public const string ObjectTag = "[Select]:";
    /// <summary>The line number of a link that opens a folder.</summary>
    public const int ForderLineDefine = -9998;
    public const string ForderTag = "[Open]:";
}
