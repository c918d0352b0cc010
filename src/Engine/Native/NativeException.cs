namespace Engine.Native;

/// <summary>A call to the native side failed.</summary>
public sealed class NativeException : Exception
{
    /// <summary>Says what failed.</summary>
    public NativeException(string message) : base(message) { }

    /// <summary>Says what failed, and why.</summary>
    public NativeException(string message, Exception inner) : base(message, inner) { }
}
