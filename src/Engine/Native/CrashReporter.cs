namespace Engine.Native;

/// <summary>Writes a file for each crash.</summary>
public static class CrashReporter
{
    /// <summary>How much is reported.</summary>
    public static void SetLevel(int level) { }

    /// <summary>Whether it says what it does.</summary>
    public static void SetDebug(bool on) { }

    /// <summary>Where reports belong.</summary>
    public static void SetServer(string address) { }

    /// <summary>Names the program and begins.</summary>
    public static void Start(string appId) { }

    /// <summary>Watches for errors that nobody catches.</summary>
    public static void Monitor() { }

    /// <summary>Names the device in reports.</summary>
    public static void SetDeviceId(string id) { }
}
