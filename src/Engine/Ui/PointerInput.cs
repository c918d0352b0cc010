using Engine.Application;
using Engine.Input;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Dispatches mouse, touch and keyboard input to the UI.</summary>
internal sealed class PointerInput(UiState ui, InputState input, Clocks clocks)
{
    private readonly List<Press> presses = [];
    private readonly ClickCounter clicks = new(clocks);
    private SceneObject? selected;

    /// <summary>The text field that has the keyboard focus.</summary>
    public TextField? Field { get; set; }

    public InputState Input => input;

    /// <summary>Dispatches this frame's pointer and key events.</summary>
    public void Run()
    {
        ui.FitCanvases();
        IReadOnlyList<Touch> touches = input.Touches;
        for (int i = 0; i < touches.Count; i++)
            Try(touches[i], static (pointer, touch) => pointer.HandleTouch(touch));
        for (int button = 1; button <= 2; button++)
            Try(button, static (pointer, button) => pointer.HandleButton(button));
        if (input.Wheel != default)
            Try(0, static (pointer, _) => pointer.TurnWheel());
        Try(0, static (pointer, _) => pointer.HandleKeys());
    }

    public static bool Run<T>(SceneObject target, PointerEvent e, Action<T, PointerEvent> call) where T : class
    {
        bool isHandled = false;
        // A handler may add and remove components.
        for (int i = 0; i < target.Components.Count && !target.IsRemoved; i++)
        {
            if (target.Components[i] is not T handler || !target.Components[i].IsActive)
                continue;
            isHandled = true;
            try
            {
                call(handler, e);
            }
            catch (Exception error)
            {
                Log.Exception(error, target);
            }
        }

        return isHandled;
    }

    /// <summary>Runs a step and logs its exception: widgets call into game code, such as Label overrides, which must not abort the frame.</summary>
    private void Try<T>(T value, Action<PointerInput, T> step)
    {
        try
        {
            step(this, value);
        }
        catch (Exception error)
        {
            Log.Exception(error);
        }
    }

    private void HandleTouch(Touch touch)
    {
        switch (touch.Phase)
        {
            case TouchPhase.Began:
                Begin(-1 - touch.Finger, 0, touch.Position);
                break;
            case TouchPhase.Moved:
                Move(Find(-1 - touch.Finger), touch.Position);
                break;
            case TouchPhase.Ended:
                Move(Find(-1 - touch.Finger), touch.Position);
                End(Find(-1 - touch.Finger), clicks: true);
                break;
            case TouchPhase.Canceled:
                End(Find(-1 - touch.Finger), clicks: false);
                break;
        }
    }

    private void HandleButton(int button)
    {
        if (input.Buttons.Pressed(button))
            Begin(button, button, input.MousePosition);
        else if (input.MouseDelta != default)
            Move(Find(button), input.MousePosition);
        if (input.Buttons.Released(button))
            End(Find(button), clicks: !input.IsInterrupted);
    }

    private Press? Find(int id)
    {
        foreach (Press press in presses)
        {
            if (press.Id == id)
                return press;
        }

        return null;
    }

    private void Begin(int id, int button, Vector2 place)
    {
        End(Find(id), clicks: false);
        UiGraphic? hit = ui.HitTester.Find(place);
        SceneObject? under = hit?.SceneObject;
        var e = new PointerEvent
        {
            Button = button,
            Position = place,
            Hit = under,
            PressCamera = hit?.Canvas?.Camera,
            ClickCount = clicks.Count(button, place),
        };
        var press = new Press(id, e, place) { Pressed = FindInParents<IPointerPress>(under), Clicked = FindInParents<IPointerClick>(under) };
        presses.Add(press);
        if (button == 0)
            Select(under);
        if (press.Pressed is { } target)
            Run<IPointerPress>(target, e, static (handler, e) => handler.PointerPressed(e));
    }

    private void Move(Press? press, Vector2 place)
    {
        if (press == null)
            return;
        press.Event.Delta = place - press.Event.Position;
        if (press.Event.Delta == default)
            return;
        press.Event.Position = place;
        if (press.Event.Button != 0)
            return;
        if (press.Dragged is null)
            BeginDrag(press);
        if (press.Dragged is Component { IsRemoved: false })
            press.Dragged.Drag(press.Event);
    }

    /// <summary>Gives the drag to the target that would follow the most of the movement; on a tie, to the innermost.</summary>
    private static void BeginDrag(Press press)
    {
        float best = 0;
        for (Transform? t = press.Event.Hit is { IsRemoved: false } hit ? hit.Transform : null; t is not null; t = t.Parent)
        {
            foreach (Component component in t.SceneObject.Components)
            {
                if (component is not IDragTarget target || !component.IsActive)
                    continue;
                float used = target.UsesOf(press.Event.Position - press.Start);
                if (used <= best)
                    continue;
                best = used;
                press.Dragged = target;
            }
        }

        if (press.Dragged is not { } dragged)
            return;
        press.Event.Delta = press.Event.Position - press.Start;
        dragged.BeginDrag(press.Event);
        if (!ReferenceEquals(((Component)dragged).SceneObject, press.Pressed))
            Release(press);
    }

    private void End(Press? press, bool clicks)
    {
        if (press == null)
            return;
        presses.Remove(press);
        Release(press);
        if (press.Dragged is Component { IsRemoved: false })
            press.Dragged.EndDrag();
        if (!clicks || press.Dragged != null || press.Clicked is not { IsRemoved: false, ActiveInTree: true } target)
            return;
        if (ReferenceEquals(FindInParents<IPointerClick>(ui.HitTester.Find(press.Event.Position)?.SceneObject), target))
            Run<IPointerClick>(target, press.Event, static (handler, e) => handler.PointerClicked(e));
    }

    private static void Release(Press press)
    {
        if (press.Pressed is { IsRemoved: false, ActiveInTree: true } target)
            Run<IPointerPress>(target, press.Event, static (handler, e) => handler.PointerReleased(e));
        press.Pressed = null;
    }

    private void TurnWheel()
    {
        for (Transform? t = ui.HitTester.Find(input.MousePosition)?.Transform; t is not null; t = t.Parent)
        {
            foreach (Component component in t.SceneObject.Components)
            {
                if (component is IWheelTarget target && component.IsActive && target.TurnWheel(input.Wheel))
                    return;
            }
        }
    }

    private void Select(SceneObject? under)
    {
        selected = FindInParents<ISubmit>(under);
        if (Field is { } field && !ReferenceEquals(selected, field.SceneObject))
            field.Leave();
    }

    private void HandleKeys()
    {
        if (Field is { } field)
        {
            // A covered field keeps the focus: leaving it would raise EditingEnded, which games treat as a submit when Enter is down.
            if (ui.HitTester.IsCovered(field.SceneObject))
                input.TypingArea = null;
            else
                field.HandleKeys(input);
            return;
        }

        // Key repeat is ignored: holding Enter submits once.
        bool submits = input.Keys.Pressed((int)Key.Enter) || input.Keys.Pressed((int)Key.NumpadEnter);
        if (submits && selected is { IsRemoved: false, ActiveInTree: true } target && !ui.HitTester.IsCovered(target))
            Run<ISubmit>(target, null!, static (handler, _) => handler.Submitted());
    }

    /// <summary>The object itself or its nearest ancestor that has an active component of type T.</summary>
    private static SceneObject? FindInParents<T>(SceneObject? o) where T : class
    {
        for (Transform? t = o?.Transform; t is not null; t = t.Parent)
        {
            foreach (Component component in t.SceneObject.Components)
            {
                if (component is T && component.IsActive)
                    return t.SceneObject;
            }
        }

        return null;
    }

    /// <summary>A mouse button or finger that is down.</summary>
    private sealed class Press(int id, PointerEvent e, Vector2 start)
    {
        public int Id => id;
        public PointerEvent Event => e;
        public Vector2 Start => start;
        public SceneObject? Pressed, Clicked;
        public IDragTarget? Dragged;
    }
}
