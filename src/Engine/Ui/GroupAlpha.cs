using Engine.Scene;

namespace Engine.Ui;

/// <summary>Makes all graphics here and below more transparent.</summary>
public sealed class GroupAlpha : Component
{
    /// <summary>By how much they are multiplied.</summary>
    public float Alpha { get; set; } = 1;
}
