namespace QUON.Common;

/// <summary>Words that the whole update flow uses.</summary>
public static class CommonDefine
{
    /// <summary>Begins the log lines of the update flow.</summary>
    public const string HOTUPDATE = " [HOTUPDATE] ";

    /// <summary>The platform, as the version service and the content's addresses name it.</summary>
    public static string GetPlatform() => "android";
}
