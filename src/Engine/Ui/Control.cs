using Engine.Scene;

namespace Engine.Ui;

/// <summary>Base class of interactive widgets; tints a graphic to show the pressed and disabled states.</summary>
public class Control : StageBehaviour, IPointerPress
{
    private bool interactable = true;
    private UiGraphic? target;
    private Color normalColor = Color.White, pressedColor = new(0.78f, 0.78f, 0.78f), disabledColor = new(0.78f, 0.78f, 0.78f, 0.5f);

    /// <summary>Whether the control accepts input.</summary>
    public bool Interactable { get => interactable; set => Change(ref interactable, value); }

    /// <summary>The graphic that is tinted to show the state; defaults to the graphic on the same object.</summary>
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

    /// <summary>The tint while the control is idle.</summary>
    public Color NormalColor { get => normalColor; set => Change(ref normalColor, value); }

    /// <summary>The tint while the control is pressed.</summary>
    public Color PressedColor { get => pressedColor; set => Change(ref pressedColor, value); }

    /// <summary>The tint while <see cref="Interactable"/> is false.</summary>
    public Color DisabledColor { get => disabledColor; set => Change(ref disabledColor, value); }

    /// <summary>Whether the control is active and interactable.</summary>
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
    protected override void OnDisabled()
    {
        if (IsPressed && target != null)
            target.Drawn.Tint = normalColor;
        IsPressed = false;
    }

    private protected bool IsPressed { get; private set; }

    /// <summary>Called when the left button or a finger goes down on the control.</summary>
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
