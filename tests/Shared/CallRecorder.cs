using System.Reflection;

namespace Tests.Shared;

/// <summary>Implements an interface of void methods and records each call with its first argument.</summary>
internal class CallRecorder : DispatchProxy
{
    public List<(string Method, object? Argument)> Calls { get; } = [];

    public IEnumerable<string> Methods => Calls.Select(call => call.Method);

    /// <summary>Runs inside each call, after it has been recorded.</summary>
    public Action<string>? OnCall { get; set; }

    /// <summary>The result can be cast to <typeparamref name="TInterface"/>.</summary>
    public static CallRecorder Of<TInterface>() => (CallRecorder)(object)Create<TInterface, CallRecorder>()!;

    public List<T> Arguments<T>(string method) => [.. Calls.Where(call => call.Method == method).Select(call => (T)call.Argument!)];

    protected override object? Invoke(MethodInfo? targetMethod, object?[]? args)
    {
        Calls.Add((targetMethod!.Name, args?.FirstOrDefault()));
        OnCall?.Invoke(targetMethod.Name);
        return null;
    }
}
