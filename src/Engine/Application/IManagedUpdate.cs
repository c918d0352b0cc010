namespace Engine.Application;

/// <summary>A plain object that wants a call in every frame.</summary>
public interface IManagedUpdate
{
    /// <summary>Called once a frame while registered with <see cref="Updates"/>.</summary>
    void ManagedUpdate();
}
