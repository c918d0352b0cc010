using Engine.Scene;

namespace Engine.Ui;

/// <summary>A control that opens a list of options when clicked.</summary>
public sealed class DropDown : Control, IPointerClick
{
    private int index;
    private Label? caption;
    private DropDownList? list;

    /// <summary>The texts to choose from; call <see cref="Refresh"/> after a change.</summary>
    public List<string> Options { get; set; } = [];

    /// <summary>The index of the selected option, clamped to <see cref="Options"/>.</summary>
    public int Index
    {
        get => index;
        set
        {
            value = Math.Clamp(value, 0, Math.Max(0, Options.Count - 1));
            bool hasChanged = value != index;
            index = value;
            ShowChoice();
            if (hasChanged)
                Changed.Invoke(value);
        }
    }

    /// <summary>The label that shows the selected option.</summary>
    public Label? Caption
    {
        get => caption;
        set
        {
            caption = value;
            ShowChoice();
        }
    }

    /// <summary>Raised with the new index when the player or code selects another option.</summary>
    public Signal<int> Changed { get; set; } = new();

    /// <summary>Updates the caption and the open list after <see cref="Options"/> has changed.</summary>
    public void Refresh()
    {
        index = Math.Clamp(index, 0, Math.Max(0, Options.Count - 1));
        ShowChoice();
        if (list == null)
            return;
        Close();
        Open();
    }

    void IPointerClick.PointerClicked(PointerEvent e)
    {
        if (e.Button == 0)
            Open();
    }

    /// <inheritdoc/>
    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowChoice();
    }

    /// <inheritdoc/>
    protected override void OnDisabled()
    {
        base.OnDisabled();
        Close();
    }

    internal void Choose(int option)
    {
        Close();
        Index = option;
    }

    internal void Close()
    {
        if (list != null)
            Destroy(list.Transform.Parent!.SceneObject);
        list = null;
    }

    private void Open()
    {
        if (CanInteract() && list == null && Options.Count > 0 && Canvas.Of(this) is { } canvas)
            list = DropDownList.Open(this, canvas.Outermost);
    }

    private void ShowChoice()
    {
        if (caption != null && IsActive)
            caption.Text = index < Options.Count ? Options[index] : "";
    }
}
