namespace Engine.Physics;

/// <summary>A component that wants to know when shapes and triggers begin or cease to overlap on its object.</summary>
public interface ITriggerListener
{
    /// <summary>Another shape has come in.</summary>
    void TriggerEntered(Shape3D other);

    /// <summary>Another shape has gone out.</summary>
    void TriggerLeft(Shape3D other);
}
