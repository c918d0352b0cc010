namespace Engine.Application;

/// <summary>Gives an object that is not a component a per-frame callback.</summary>
public interface IManagedUpdate
{
    /// <summary>Called once a frame while registered with <see cref="Updates"/>.</summary>
    void ManagedUpdate();
}
