namespace Engine.Physics;

/// <summary>Implement this on a component to receive trigger events. The objects of both shapes are notified, on the main thread.</summary>
public interface ITriggerListener
{
    /// <summary>Called when <paramref name="other"/> starts to overlap a shape on this object, and at least one of the two is a trigger.</summary>
    void TriggerEntered(Shape3D other);

    /// <summary>Called when the overlap with <paramref name="other"/> ends. That shape may already be destroyed.</summary>
    void TriggerLeft(Shape3D other);
}
