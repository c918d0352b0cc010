namespace Engine.Scene;

/// <summary>Somebody used an object that is gone.</summary>
/// <param name="type">The object's type.</param>
/// <param name="name">Its name.</param>
public sealed class DestroyedException(Type type, string name)
    : InvalidOperationException($"{type.FullName} \"{name}\" has been destroyed: test it against null before use.");
