using System.Collections;
using System.Globalization;
using System.Reflection;
using Engine.Native;

namespace Client.Tests.Platform;

/// <summary>Stands for a class of the native side: takes the calls of its methods, which an interface lists, and gives set answers.</summary>
public class NativeRecorder : DispatchProxy
{
    /// <summary>Each call as "method(arguments)".</summary>
    public List<string> Calls { get; } = [];

    /// <summary>What the methods answer; an exception is thrown.</summary>
    public Dictionary<string, object?> Answers { get; } = [];

    /// <summary>What the last call with a proxy brought.</summary>
    public NativeProxy? Game { get; private set; }

    /// <summary>Registers a new stand-in under its native name.</summary>
    public static NativeRecorder Register<T>(string className) where T : class
    {
        T standIn = Create<T, NativeRecorder>();
        NativeSide.Register(className, () => standIn);
        return (NativeRecorder)(object)standIn;
    }

    /// <summary>The calls since the last time.</summary>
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
