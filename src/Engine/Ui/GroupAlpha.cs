using Engine.Application;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Makes all graphics here and below more transparent.</summary>
public sealed class GroupAlpha : Component
{
    private float alpha = 1;

    /// <summary>By how much they are multiplied.</summary>
    public float Alpha
    {
        get => alpha;
        set
        {
            ThrowIfDestroyed();
            if (alpha == value)
                return;
            alpha = value;
            Module<UiState>.Current.NoteStructure();
        }
    }

    internal override void SwitchedOn() => Module<UiState>.Current.NoteStructure();

    internal override void SwitchedOff() => Module<UiState>.Current.NoteStructure();
}
