using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Engine.Tests.Hosting;

/// <summary>An Xvfb display whose keyboard and mouse are driven through xdotool.</summary>
internal sealed class VirtualDisplay : IDisposable
{
    // xdotool can only type characters in the keymap, so map two non-ASCII ones to key codes 95 and 96.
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
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Needs Xvfb.");
        server = Start("Xvfb", "-displayfd", "1", "-screen", "0", "800x600x24", "-nolisten", "tcp", "-noreset");
        // SDL reads the native environment, and Environment.SetEnvironmentVariable changes only .NET's copy.
        SetVariable("DISPLAY", ":" + server.StandardOutput.ReadLine(), 1);
        // Load the keymap into the XTEST keyboard (5) and the core keyboard (3).
        foreach (string device in (ReadOnlySpan<string>)["5", "3"])
        {
            using Process keyboard = Start("xkbcomp", "-w0", "-i", device, "-", Marshal.PtrToStringUTF8(GetVariable("DISPLAY"))!);
            keyboard.StandardInput.Write(Keys);
            keyboard.StandardInput.Close();
            keyboard.WaitForExit();
        }
    }

    /// <summary>Runs a command of xdotool and returns its output.</summary>
    public string Do(params string[] arguments)
    {
        using Process tool = Start("xdotool", arguments);
        string error = tool.StandardError.ReadToEnd(), output = tool.StandardOutput.ReadToEnd();
        tool.WaitForExit();
        if (tool.ExitCode != 0)
            throw new InvalidOperationException($"xdotool {string.Join(' ', arguments)}: {error}");
        return output;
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
