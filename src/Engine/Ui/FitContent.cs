using Engine.Scene;

namespace Engine.Ui;

/// <summary>Makes a rectangle as large as its text or layout wants to be.</summary>
public sealed class FitContent : StageBehaviour
{
    /// <summary>Whether the width follows.</summary>
    public bool Width { get; set; }
    /// <summary>Whether the height follows.</summary>
    public bool Height { get; set; }

    /// <summary>Sets the width at once, before any layout.</summary>
    public void FitWidthNow() { }
}
