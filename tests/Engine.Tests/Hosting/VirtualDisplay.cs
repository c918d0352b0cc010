using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Engine.Tests.Hosting;

/// <summary>A display in memory for windows, with a keyboard and a mouse that are moved by commands.</summary>
internal sealed class VirtualDisplay : IDisposable
{
    // The tool can only type what the keyboard has: these two letters are on the keys 95 and 96.
    private const string Keys = """
        xkb_keymap {
          xkb_keycodes { include "evdev+aliases(qwerty)" };
          xkb_types { include "complete" };
          xkb_compat { include "complete" };
          xkb_symbols { include "pc+us+inet(evdev)" key <FK11> { [ eacute ] }; key <FK12> { [ U4F60 ] }; };
        };
        """;

    private readonly Process server;

    public VirtualDisplay()
    {
        server = Start("Xvfb", "-displayfd", "1", "-screen", "0", "800x600x24", "-nolisten", "tcp", "-noreset");
        // The window library reads the process's own environment, of which .NET has a copy only.
        SetVariable("DISPLAY", ":" + server.StandardOutput.ReadLine(), 1);
        // Of the synthetic device and of the one that stands for all.
        foreach (string device in (ReadOnlySpan<string>)["5", "3"])
        {
            using Process keyboard = Start("xkbcomp", "-w0", "-i", device, "-", Marshal.PtrToStringUTF8(GetVariable("DISPLAY"))!);
            keyboard.StandardInput.Write(Keys);
            keyboard.StandardInput.Close();
            keyboard.WaitForExit();
        }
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
        var info = new ProcessStartInfo(program, arguments) { RedirectStandardInput = true, RedirectStandardOutput = true, RedirectStandardError = true };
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
