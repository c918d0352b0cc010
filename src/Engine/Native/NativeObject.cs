using System.Reflection;

namespace Engine.Native;

/// <summary>A handle to a native object. Missing members and failed calls throw <see cref="NativeException"/>.</summary>
public sealed class NativeObject : IDisposable
{
    private readonly bool isShared;
    private object? target;

    internal NativeObject(string className, object target, bool isShared)
    {
        ClassName = className;
        this.target = target;
        this.isShared = isShared;
    }

    /// <summary>The name of the object's native class.</summary>
    public string ClassName { get; }

    private object Target => target ?? throw new NativeException($"This {ClassName} has been disposed.");

    /// <summary>Calls a method by name, on the calling thread, and ignores its result.</summary>
    public void Call(string method, params object?[] arguments) => Run(method, arguments);

    /// <summary>Calls a method by name and returns its result. Throws <see cref="NativeException"/> if the result has another type.</summary>
    public T Call<T>(string method, params object?[] arguments) => ConvertResult<T>(Run(method, arguments), method);

    /// <summary>Reads a public field by name.</summary>
    public T Field<T>(string name)
    {
        ArgumentNullException.ThrowIfNull(name);
        object owner = Target;
        FieldInfo field = owner.GetType().GetField(name) ?? throw new NativeException($"{ClassName} has no field {name}.");
        return ConvertResult<T>(field.GetValue(owner), name);
    }

    /// <summary>Releases the object; later calls throw. Does nothing for the shared class handles and the activity.</summary>
    public void Dispose()
    {
        if (isShared || ReferenceEquals(this, NativeSide.Activity))
            return;
        (target as IDisposable)?.Dispose();
        target = null;
    }

    private object? Run(string method, object?[]? arguments)
    {
        ArgumentNullException.ThrowIfNull(method);
        object owner = Target;
        // C# passes a lone null argument as a null params array.
        arguments ??= [null];
        if (NativeCalls.Find(owner.GetType(), method, arguments) is not { } found)
            throw new NativeException($"{ClassName} has no method {method}({NativeCalls.Describe(arguments)}).");
        try
        {
            return NativeCalls.Run(found, owner, arguments);
        }
        catch (Exception e) when (e is not NativeException)
        {
            throw new NativeException($"{ClassName}.{method} failed: {e.Message}", e);
        }
    }

    private T ConvertResult<T>(object? value, string member) => value switch
    {
        T fitting => fitting,
        null when default(T) is null => default!,
        int whole when typeof(T) == typeof(long) => (T)(object)(long)whole,
        _ => throw new NativeException($"{ClassName}.{member} returned {value?.GetType().Name ?? "nothing"}, not {typeof(T).Name}."),
    };
}
