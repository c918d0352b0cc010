namespace Engine.Ui;

/// <summary>A component that reacts to the mouse wheel while the pointer is over it or one of its children.</summary>
public interface IWheelTarget
{
    /// <summary>Returns false to pass the turn on to the parents.</summary>
    bool TurnWheel(Vector2 turned);
}
