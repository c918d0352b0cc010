using Engine.Application;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Fades all graphics on this object and its descendants together.</summary>
public sealed class GroupAlpha : Component
{
    private float alpha = 1;

    /// <summary>The factor, 0 to 1, by which the graphics' alpha is multiplied.</summary>
    public float Alpha
    {
        get => alpha;
        set
        {
            ThrowIfDestroyed();
            if (alpha == value)
                return;
            alpha = value;
            Module<UiState>.Current.MarkStructureChanged();
        }
    }

    internal override void SwitchedOn() => Module<UiState>.Current.MarkStructureChanged();

    internal override void SwitchedOff() => Module<UiState>.Current.MarkStructureChanged();
}
