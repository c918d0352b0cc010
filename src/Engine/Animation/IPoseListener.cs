namespace Engine.Animation;

/// <summary>A component below an animator that has work to do on each new pose.</summary>
public interface IPoseListener
{
    /// <summary>The pose is written.</summary>
    void PoseApplied();
}
