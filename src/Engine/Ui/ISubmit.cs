namespace Engine.Ui;

/// <summary>A component that the Enter key activates while it is selected, that is, after it was last pressed.</summary>
public interface ISubmit
{
    /// <summary>Called when Enter is pressed, unless other graphics, such as a modal dialog, cover the object.</summary>
    void Submitted();
}
