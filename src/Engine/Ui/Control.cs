using Engine.Scene;

namespace Engine.Ui;

/// <summary>Something that the player works with the pointer.</summary>
public class Control : StageBehaviour, IPointerPress
{
    private bool interactable = true;
    private UiGraphic? target;
    private Color normalColor = Color.White, pressedColor = new(0.78f, 0.78f, 0.78f), disabledColor = new(0.78f, 0.78f, 0.78f, 0.5f);

    /// <summary>Whether it can be worked.</summary>
    public bool Interactable { get => interactable; set => Change(ref interactable, value); }

    /// <summary>The graphic whose colour shows the state; the one beside it, unless set.</summary>
    public UiGraphic? Target
    {
        get => target;
        set
        {
            if (target != null)
                target.Drawn.Tint = Color.White;
            target = value;
            ShowState();
        }
    }

    /// <summary>The colour at rest.</summary>
    public Color NormalColor { get => normalColor; set => Change(ref normalColor, value); }

    /// <summary>The colour while pressed.</summary>
    public Color PressedColor { get => pressedColor; set => Change(ref pressedColor, value); }

    /// <summary>The colour when it can't be worked.</summary>
    public Color DisabledColor { get => disabledColor; set => Change(ref disabledColor, value); }

    /// <summary>Whether it is active and can be worked.</summary>
    public bool CanInteract() => IsActive && interactable;

    void IPointerPress.PointerPressed(PointerEvent e)
    {
        if (e.Button != 0 || !CanInteract())
            return;
        IsPressed = true;
        Pressed(e);
        ShowState();
    }

    void IPointerPress.PointerReleased(PointerEvent e)
    {
        if (e.Button != 0)
            return;
        IsPressed = false;
        ShowState();
    }

    /// <inheritdoc/>
    protected override void OnCreated()
    {
        if (target is null)
            target = SceneObject.Get<UiGraphic>();
    }

    /// <inheritdoc/>
    protected override void OnEnabled() => ShowState();

    /// <inheritdoc/>
    protected override void OnDisabled() => IsPressed = false;

    private protected bool IsPressed { get; private set; }

    /// <summary>The main button or a finger went down on it.</summary>
    private protected virtual void Pressed(PointerEvent e) { }

    private void Change<T>(ref T member, T value)
    {
        member = value;
        ShowState();
    }

    private void ShowState()
    {
        if (target != null && IsActive)
            target.Drawn.Tint = !interactable ? disabledColor : IsPressed ? pressedColor : normalColor;
    }
}
