namespace Engine.Native;

/// <summary>Thrown when a native class or member is missing, or a native call fails.</summary>
public sealed class NativeException : Exception
{
    /// <summary>Creates the exception with a message.</summary>
    public NativeException(string message) : base(message) { }

    /// <summary>Creates the exception with a message and its cause.</summary>
    public NativeException(string message, Exception inner) : base(message, inner) { }
}
