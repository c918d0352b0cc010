namespace Engine.Scene;

/// <summary>Thrown when a destroyed engine object is used.</summary>
/// <param name="type">The object's type.</param>
/// <param name="name">The object's name.</param>
public sealed class DestroyedException(Type type, string name)
    : InvalidOperationException($"{type.FullName} \"{name}\" has been destroyed: test it against null before use.");
