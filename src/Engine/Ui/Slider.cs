using Engine.Scene;

namespace Engine.Ui;

/// <summary>A number that the player drags.</summary>
public sealed class Slider : Control
{
    /// <summary>The smallest value.</summary>
    public float Min { get; set; }
    /// <summary>The largest value.</summary>
    public float Max { get; set; } = 1;
    /// <summary>The value.</summary>
    public float Value { get; set; }
    /// <summary>The value's place between both ends, 0 to 1.</summary>
    [NotStored]
    public float Position { get; set; }
    /// <summary>The rectangle that grows with the value.</summary>
    public UiRectangle? Fill { get; set; }
    /// <summary>The rectangle that moves with the value.</summary>
    public UiRectangle? Handle { get; set; }
    /// <summary>The value has changed.</summary>
    public Signal<float> Changed { get; set; } = new();

    /// <summary>Sets the value without an event.</summary>
    public void SetSilently(float value) => Value = value;
}
