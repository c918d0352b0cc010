using System.Buffers;
using Engine.Application;
using Engine.Input;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Dispatches mouse, touch and keyboard input to the UI.</summary>
internal sealed class PointerInput(UiState ui, InputState input, Clocks clocks)
{
    private readonly List<Press> presses = [];
    private readonly ClickCounter clicks = new(clocks);
    private readonly List<Component> candidates = [];
    private Held selected;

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
        int life = target.Life;
        Component[] present = target.RentComponents(out int count);
        for (int i = 0; i < count && !target.IsRemoved && target.Life == life; i++)
        {
            if (present[i] is not T handler || !IsUsable(present[i]))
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

        ArrayPool<Component>.Shared.Return(present, clearArray: true);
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
        var press = new Press(id, e, place) { Pressed = new(FindInParents<IPointerPress>(under)), Clicked = new(FindInParents<IPointerClick>(under)) };
        presses.Add(press);
        if (button == 0)
            Select(under);
        if (press.Pressed.Target is { } target)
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
        if (press.Drag is { } target)
            Callbacks.Run(static call => call.target.Drag(call.Event), (target, press.Event));
    }

    /// <summary>Gives the drag to the target that would follow the most of the movement; on a tie, to the innermost.</summary>
    private void BeginDrag(Press press)
    {
        float best = 0;
        Vector2 movement = press.Event.Position - press.Start;
        Collect<IDragTarget>(press.Hit.Target);
        foreach (Component candidate in candidates)
        {
            float used = Ask<IDragTarget, float>(candidate, movement, static (target, movement) => target.UsesOf(movement));
            if (!(used > best))
                continue;
            best = used;
            press.BeginDrag(candidate);
        }

        if (press.Drag is not { } dragged)
            return;
        press.Event.Delta = movement;
        Callbacks.Run(static call => call.dragged.BeginDrag(call.Event), (dragged, press.Event));
        if (!ReferenceEquals(((Component)dragged).Owner, press.Pressed.Target))
            Release(press);
    }

    private void End(Press? press, bool clicks)
    {
        if (press == null)
            return;
        presses.Remove(press);
        Release(press);
        if (press.Drag is { } dragged)
            Callbacks.Run(static dragged => dragged.EndDrag(), dragged);
        if (!clicks || press.Dragged != null || press.Clicked.Target is not { } target)
            return;
        if (ReferenceEquals(FindInParents<IPointerClick>(ui.HitTester.Find(press.Event.Position)?.SceneObject), target))
            Run<IPointerClick>(target, press.Event, static (handler, e) => handler.PointerClicked(e));
    }

    private static void Release(Press press)
    {
        SceneObject? target = press.Pressed.Target;
        press.Pressed = default;
        if (target is not null)
            Run<IPointerPress>(target, press.Event, static (handler, e) => handler.PointerReleased(e));
    }

    private void TurnWheel()
    {
        Collect<IWheelTarget>(ui.HitTester.Find(input.MousePosition)?.SceneObject);
        foreach (Component candidate in candidates)
        {
            if (Ask<IWheelTarget, bool>(candidate, input.Wheel, static (target, turned) => target.TurnWheel(turned)))
                return;
        }
    }

    /// <summary>Fills <see cref="candidates"/> with the components of type T on the object and its ancestors. Their calls may change the hierarchy.</summary>
    private void Collect<T>(SceneObject? innermost) where T : class
    {
        candidates.Clear();
        for (Transform? t = innermost?.Transform; t is not null; t = t.Parent)
        {
            foreach (Component component in t.SceneObject.Components)
            {
                if (component is T)
                    candidates.Add(component);
            }
        }
    }

    /// <summary>Calls a component that answers. An exception is logged and counts as a refusal.</summary>
    private static TAnswer? Ask<T, TAnswer>(Component target, Vector2 by, Func<T, Vector2, TAnswer> call) where T : class
    {
        try
        {
            return IsUsable(target) ? call((T)(object)target, by) : default;
        }
        catch (Exception error)
        {
            Log.Exception(error, target);
            return default;
        }
    }

    private static bool IsUsable(Component component) => component.OrNull() is { IsActive: true };

    private void Select(SceneObject? under)
    {
        selected = new(FindInParents<ISubmit>(under));
        if (Field is { } field && !ReferenceEquals(selected.Target, field.SceneObject))
            field.Leave();
    }

    private void HandleKeys()
    {
        if (Field != null)
        {
            // An end handler may focus this or another field, which then gets the remaining keystrokes.
            for (int next = 0; Field is { } field;)
            {
                // A covered field keeps the focus: leaving it would raise EditingEnded, which games treat as a submit when Enter is down.
                if (!ui.HitTester.IsCovered(field.SceneObject))
                    next = field.HandleKeys(input, next);
                else
                    input.TypingArea = null;
                if (ReferenceEquals(Field, field))
                    return;
            }

            return;
        }

        // Key repeat is ignored: holding Enter submits once.
        bool submits = input.Keys.Pressed((int)Key.Enter) || input.Keys.Pressed((int)Key.NumpadEnter);
        if (submits && selected.Target is { } target && !ui.HitTester.IsCovered(target))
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

    /// <summary>A reference that is kept across frames. It ends when the object is deactivated, because a pool may then give it to another owner.</summary>
    private readonly struct Held(SceneObject? target)
    {
        private readonly int life = target?.Life ?? 0;

        public SceneObject? Target => target is { IsRemoved: false, ActiveInTree: true } && target.Life == life ? target : null;
    }

    /// <summary>A mouse button or finger that is down.</summary>
    private sealed class Press(int id, PointerEvent e, Vector2 start)
    {
        private Held dragOwner;

        public int Id => id;
        public PointerEvent Event => e;
        public Vector2 Start => start;
        public Held Hit { get; } = new(e.Hit);
        public Held Pressed { get; set; }
        public Held Clicked { get; set; }

        /// <summary>The component that took the drag, even if it is gone.</summary>
        public Component? Dragged { get; private set; }

        /// <summary>The component to drag, unless its object has been deactivated.</summary>
        public IDragTarget? Drag => Dragged is { IsRemoved: false } && dragOwner.Target is not null ? (IDragTarget)Dragged : null;

        public void BeginDrag(Component target) => (Dragged, dragOwner) = (target, new(target.Owner));
    }
}
