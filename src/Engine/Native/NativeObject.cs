namespace Engine.Native;

/// <summary>An object of the native side.</summary>
public sealed class NativeObject : IDisposable
{
    internal NativeObject(string className) => ClassName = className;

    /// <summary>Its native class.</summary>
    public string ClassName { get; }

    /// <summary>Calls a method.</summary>
    public void Call(string method, params object?[] arguments) { }

    /// <summary>Calls a method that answers.</summary>
    public T Call<T>(string method, params object?[] arguments) => default!;

    /// <summary>Reads a field.</summary>
    public T Field<T>(string name) => default!;

    /// <summary>Lets go of it.</summary>
    public void Dispose() { }
}
