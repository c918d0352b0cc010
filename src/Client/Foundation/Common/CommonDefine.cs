namespace QUON.Common;

/// <summary>Constants shared by the update flow.</summary>
public static class CommonDefine
{
    /// <summary>The prefix of the update flow's log lines.</summary>
    public const string HOTUPDATE = " [HOTUPDATE] ";

    /// <summary>The platform's name in version requests and content URLs.</summary>
    public static string GetPlatform() => "android";
}
