namespace Engine.Scene;

/// <summary>A reference to an object that may belong to a pool. It ends when the object is returned, even if that has its next owner by then.</summary>
/// <typeparam name="T"><see cref="SceneObject"/> or a component.</typeparam>
public readonly struct Lease<T> where T : EngineObject
{
    private readonly T? value;
    private readonly int revision;

    /// <summary>Refers to the object until its current owner returns it.</summary>
    public Lease(T? value)
    {
        this.value = value;
        revision = RevisionOf(value);
    }

    /// <summary>The object; null once it has been returned or destroyed.</summary>
    public T? Value => value != null && !IsOver ? value : null;

    /// <summary>Whether the object has been returned to its pool since.</summary>
    public bool IsOver => RevisionOf(value) != revision;

    private static int RevisionOf(T? value) => ((value as SceneObject) ?? (value as Component)?.Owner)?.Revision ?? 0;
}
