using Engine.Scene;

namespace Engine.Ui;

/// <summary>A choice from a list that opens on a click.</summary>
public sealed class DropDown : Control
{
    /// <summary>The texts to choose from; call <see cref="Refresh"/> after a change.</summary>
    public List<string> Options { get; set; } = [];
    /// <summary>The place of the chosen one.</summary>
    public int Index { get; set; }
    /// <summary>Shows the chosen one.</summary>
    public Label? Caption { get; set; }
    /// <summary>Another one was chosen.</summary>
    public Signal<int> Changed { get; set; } = new();

    /// <summary>Shows the options as they are now.</summary>
    public void Refresh() { }
}
