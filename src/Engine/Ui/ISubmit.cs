namespace Engine.Ui;

/// <summary>A component that Enter works while it is selected.</summary>
public interface ISubmit
{
    /// <summary>Enter was pressed.</summary>
    void Submitted();
}
