using Engine.Rendering;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>The surface on which graphics are drawn: over the screen, or in front of a camera.</summary>
[OnePerObject]
public sealed class Canvas : Component
{
    /// <summary>Higher ones cover lower ones.</summary>
    public int Order { get; set; }
    /// <summary>The camera that shows it; without one it lies over everything.</summary>
    public Camera? Camera { get; set; }
    /// <summary>How far in front of the camera it stands.</summary>
    public float Distance { get; set; } = 100;
    /// <summary>Whether it lies over everything.</summary>
    public bool IsOverlay => Camera == null;
    /// <summary>Pixels per unit.</summary>
    public float Scale => 1;

    /// <summary>The canvas on which a component is drawn.</summary>
    public static Canvas? Of(Component c)
    {
        ArgumentNullException.ThrowIfNull(c);
        return c.SceneObject.GetAbove<Canvas>(inactive: true);
    }
}
