using System.Collections;
using System.Globalization;
using System.Reflection;
using Engine.Native;

namespace Client.Tests.Platform;

/// <summary>A fake native class that records calls to an interface's methods and returns configured values.</summary>
public class NativeRecorder : DispatchProxy
{
    /// <summary>Each call as "method(arguments)".</summary>
    public List<string> Calls { get; } = [];

    /// <summary>Return values by method name. A value that is an exception is thrown instead.</summary>
    public Dictionary<string, object?> Answers { get; } = [];

    /// <summary>The proxy that was most recently passed as an argument.</summary>
    public NativeProxy? Game { get; private set; }

    /// <summary>Registers a new recorder under a native class name.</summary>
    public static NativeRecorder Register<T>(string className) where T : class
    {
        T standIn = Create<T, NativeRecorder>();
        NativeSide.Register(className, () => standIn);
        return (NativeRecorder)(object)standIn;
    }

    /// <summary>Returns the recorded calls and clears the list.</summary>
    public string[] Take()
    {
        lock (Calls)
        {
            string[] taken = [.. Calls];
            Calls.Clear();
            return taken;
        }
    }

    protected override object? Invoke(MethodInfo? method, object?[]? arguments)
    {
        Game = arguments!.OfType<NativeProxy>().LastOrDefault() ?? Game;
        lock (Calls)
            Calls.Add($"{method!.Name}({string.Join(", ", arguments!.Select(Describe))})");
        return Answers.TryGetValue(method.Name, out object? answer) ? answer is Exception e ? throw e : answer
            : method.ReturnType.IsValueType && method.ReturnType != typeof(void) ? Activator.CreateInstance(method.ReturnType) : null;
    }

    private static string Describe(object? argument) => argument switch
    {
        null => "null",
        string text => text,
        IEnumerable list => $"[{string.Join(" ", list.Cast<object>())}]",
        NativeProxy proxy => proxy.InterfaceName,
        _ => Convert.ToString(argument, CultureInfo.InvariantCulture)!,
    };
}
