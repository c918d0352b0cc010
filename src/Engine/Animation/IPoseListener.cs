namespace Engine.Animation;

/// <summary>A component on or below an animator that adjusts or reads each new pose.</summary>
public interface IPoseListener
{
    /// <summary>Called on the main thread after the animator has written its pose. Exceptions are logged.</summary>
    void PoseApplied();
}
