namespace Engine.Scene;

/// <summary>A reference to an object that may belong to a pool. It is over once the object has been returned, even if someone else has rented it since.</summary>
/// <typeparam name="T">The type of the object: <see cref="SceneObject"/> or a component.</typeparam>
public readonly struct Lease<T> where T : EngineObject
{
    private readonly T? value;
    private readonly int revision;

    /// <summary>Refers to an object as its present owner has it.</summary>
    public Lease(T? value)
    {
        this.value = value;
        revision = RevisionOf(value);
    }

    /// <summary>The object; null once it has been returned or destroyed.</summary>
    public T? Value => value != null && RevisionOf(value) == revision ? value : null;

    private static int RevisionOf(T? value) => ((value as SceneObject) ?? (value as Component)?.Owner)?.Revision ?? 0;
}
