using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Engine.Tests.Hosting;

/// <summary>A display in memory for windows, with a keyboard and a mouse that are moved by commands.</summary>
internal sealed class VirtualDisplay : IDisposable
{
    private readonly Process server;

    public VirtualDisplay()
    {
        server = Start("Xvfb", "-displayfd", "1", "-screen", "0", "800x600x24", "-nolisten", "tcp");
        // The window library reads the process's own environment, of which .NET has a copy only.
        SetVariable("DISPLAY", ":" + server.StandardOutput.ReadLine(), 1);
    }

    /// <summary>Runs a command of xdotool.</summary>
    public void Do(params string[] arguments)
    {
        using Process tool = Start("xdotool", arguments);
        string error = tool.StandardError.ReadToEnd();
        tool.WaitForExit();
        if (tool.ExitCode != 0)
            throw new InvalidOperationException($"xdotool {string.Join(' ', arguments)}: {error}");
    }

    public void Dispose()
    {
        UnsetVariable("DISPLAY");
        server.Kill();
        server.WaitForExit();
        server.Dispose();
    }

    private static Process Start(string program, params string[] arguments)
    {
        var info = new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true };
        info.Environment["LC_ALL"] = "C.UTF-8";
        info.Environment["DISPLAY"] = Marshal.PtrToStringUTF8(GetVariable("DISPLAY"));
        return Process.Start(info)!;
    }

    [DllImport("libc", EntryPoint = "setenv")]
    private static extern int SetVariable([MarshalAs(UnmanagedType.LPUTF8Str)] string name, [MarshalAs(UnmanagedType.LPUTF8Str)] string value, int overwrites);

    [DllImport("libc", EntryPoint = "unsetenv")]
    private static extern int UnsetVariable([MarshalAs(UnmanagedType.LPUTF8Str)] string name);

    [DllImport("libc", EntryPoint = "getenv")]
    private static extern nint GetVariable([MarshalAs(UnmanagedType.LPUTF8Str)] string name);
}
