using Engine.Input;
using Engine.Scene;
using Engine.Ui;

namespace Engine.Tests.Ui;

/// <summary>Random input on controls whose handlers throw, and destroy, disable, move and reuse the controls.</summary>
public sealed class RandomInputTests
{
    private readonly List<SceneObject> objects = [];
    private readonly List<string> violations = [];
    private Random random = new();
    private UiScene ui = null!;
    private int depth;

    [Fact]
    public void Every_press_and_drag_ends_once_and_only_for_the_owner_that_it_began_with()
    {
        foreach (int seed in Seeds.Many(10))
        {
            random = new(seed);
            objects.Clear();
            using (ui = new UiScene())
            {
                InputState input = Engine.Application.Module<InputState>.Current;
                var set = new SceneObject("set").Add<ToggleSet>();
                for (int step = 0; step < 400; step++)
                {
                    if (objects.Count < 12)
                        AddControl(set);
                    PlayerActs(input);
                    if (random.Next(3) == 0)
                        ui.Host.Step();
                    objects.RemoveAll(static o => o == null);
                }

                depth = 100;
                for (int button = 0; button < 3; button++)
                    ui.Host.ReleaseMouse(button);
                for (int finger = 1; finger < 3; finger++)
                    ui.Host.SetTouch(new() { Finger = finger, Phase = TouchPhase.Ended });
                ui.Host.Step(frames: 400);
                Assert.Empty(Touches.Active);
                foreach (Watcher watcher in SceneObject.FindAll<Watcher>())
                    Assert.True(watcher is { Presses: 0, IsDragged: false }, $"Seed {seed}: {watcher.Presses} presses are left");
                foreach (Control control in SceneObject.FindAll<Control>())
                    Assert.True(control.Target!.Drawn.Tint.Equals(control.NormalColor), $"Seed {seed}: {control} looks pressed");
                Assert.True(set.Members.Count(static toggle => toggle.IsOn) <= 1, $"Seed {seed}: two toggles are on");
                Assert.Equal(SceneObject.FindAll<Toggle>(inactive: true).Where(toggle => toggle.WasCreated).Order(ByAge), set.Members.Order(ByAge));
                Assert.Empty(violations);
                Assert.Empty(ui.Host.Entries.Select(entry => entry.Text).Where(text => text != "FormatException: wild").Distinct());
            }
        }
    }

    private static Comparer<Toggle> ByAge { get; } = Comparer<Toggle>.Create(static (a, b) => a.InstanceId.CompareTo(b.InstanceId));

    private void PlayerActs(InputState input)
    {
        int number = random.Next(3);
        switch (random.Next(12))
        {
            case < 4:
                ui.Host.MoveMouse(Place());
                break;
            case < 6:
                ui.Host.PressMouse(number);
                break;
            case < 8:
                ui.Host.ReleaseMouse(number);
                break;
            case 8:
                ui.Host.SetTouch(new() { Finger = 1 + number % 2, Position = Place(), Phase = TouchPhase.Began + random.Next(3) });
                break;
            case 9:
                input.TurnWheel(new(0, random.Next(-2, 3)));
                break;
            case 10:
                Key key = new[] { Key.Enter, Key.A, Key.Backspace }[number];
                ui.Host.Press(key);
                ui.Host.Type("a");
                ui.Host.Release(key);
                break;
            default:
                ui.Host.SetFocus(random.Next(2) == 0);
                break;
        }
    }

    private Vector2 Place() => new(random.Next(400), random.Next(300));

    private void AddControl(ToggleSet set)
    {
        Component? above = objects.Count > 0 && random.Next(3) == 0 ? objects[random.Next(objects.Count)].Get<UiRectangle>() : null;
        float x = random.Next(300), y = random.Next(250);
        Control control;
        switch (random.Next(5))
        {
            case 0:
                Button button = ui.Add<Button>(x, y, 100, 50, above);
                button.Clicked.Add(Interfere);
                control = button;
                break;
            case 1:
                Toggle toggle = ui.Add<Toggle>(x, y, 100, 50, above);
                toggle.Changed.Add(_ => Interfere());
                toggle.Set = set;
                control = toggle;
                break;
            case 2:
                Slider slider = ui.Add<Slider>(x, y, 100, 50, above);
                slider.Changed.Add(_ => Interfere());
                control = slider;
                break;
            case 3:
                TextField field = ui.Add<TextField>(x, y, 100, 50, above);
                field.TextLabel = ui.Add<Label>(0, 0, 100, 50, field);
                field.Changed.Add(_ => Interfere());
                field.EditingEnded.Add(_ => Interfere());
                control = field;
                break;
            default:
                DropDown menu = ui.Add<DropDown>(x, y, 100, 50, above);
                menu.Options.AddRange(["a", "b"]);
                menu.Changed.Add(_ => Interfere());
                control = menu;
                break;
        }

        ScrollView scroll = control.SceneObject.Add<ScrollView>();
        scroll.Content = control.SceneObject.Get<UiRectangle>();
        scroll.Changed.Add(_ => Interfere());
        Watcher watcher = control.SceneObject.Add<Watcher>();
        (watcher.Interfere, watcher.Violations) = (Interfere, violations);
        objects.Add(control.SceneObject);
    }

    /// <summary>What game code may do in any handler.</summary>
    private void Interfere()
    {
        if (depth > 3 || random.Next(3) > 0)
            return;
        objects.RemoveAll(static o => o == null);
        if (objects.Count == 0)
            return;
        SceneObject o = objects[random.Next(objects.Count)];
        depth++;
        try
        {
            switch (random.Next(9))
            {
                case 0:
                    EngineObject.DestroyNow(o);
                    break;
                case 1:
                    EngineObject.Destroy(o);
                    break;
                case 2:
                    o.Active = false;
                    o.Active = true;
                    break;
                case 3:
                    o.Active = !o.Active;
                    break;
                case 4 when o.Get<Control>() is { } control:
                    control.Enabled = !control.Enabled;
                    break;
                case 5 when o.Get<Toggle>() is { } toggle:
                    toggle.IsOn = !toggle.IsOn;
                    break;
                case 6 when o.Get<TextField>() is ISubmit field:
                    field.Submitted();
                    break;
                case 7:
                    o.Transform.SetParent(ui.Canvas.Transform, keepWorld: true);
                    break;
                default:
                    throw new FormatException("wild");
            }
        }
        finally
        {
            depth--;
        }
    }

    private sealed class Watcher : StageBehaviour, IPointerPress, IPointerClick, IDragTarget
    {
        [NotStored] public Action Interfere = () => { };
        [NotStored] public List<string> Violations = [];

        public int Presses { get; private set; }

        public bool IsDragged { get; private set; }

        public void PointerPressed(PointerEvent e)
        {
            Presses++;
            Interfere();
        }

        public void PointerReleased(PointerEvent e)
        {
            Expect(Presses-- > 0, "released, but not pressed");
            Interfere();
        }

        public void PointerClicked(PointerEvent e) => Interfere();

        public float UsesOf(Vector2 movement)
        {
            Interfere();
            return movement.Length() / 2;
        }

        public void BeginDrag(PointerEvent e)
        {
            Expect(!IsDragged, "dragged twice");
            IsDragged = true;
            Interfere();
        }

        public void Drag(PointerEvent e)
        {
            Expect(IsDragged, "dragged without a begin");
            Interfere();
        }

        public void EndDrag()
        {
            Expect(IsDragged, "an end without a drag");
            IsDragged = false;
            Interfere();
        }

        protected override void OnDisabled() => (Presses, IsDragged) = (0, false);

        private void Expect(bool isRight, string violation)
        {
            if (!isRight)
                Violations.Add(violation);
        }
    }
}
