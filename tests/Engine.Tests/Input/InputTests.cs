using Engine.Hosting;
using Engine.Input;

namespace Engine.Tests.Input;

public sealed class InputTests
{
    [Fact]
    public void A_key_tapped_between_frames_is_both_pressed_and_released()
    {
        using var host = new HeadlessHost();
        host.Press(Key.A);
        host.Release(Key.A);
        Assert.False(Keyboard.Pressed(Key.A));
        host.Step();
        Assert.True(Keyboard.Pressed(Key.A) && Keyboard.Released(Key.A) && !Keyboard.Held(Key.A) && Keyboard.AnyPressed);
        host.Step();
        Assert.False(Keyboard.Pressed(Key.A) || Keyboard.AnyPressed);
    }

    [Fact]
    public void The_left_mouse_button_is_reported_as_a_touch()
    {
        using var host = new HeadlessHost();
        host.MoveMouse(new(3, 4));
        host.PressMouse();
        host.Step();
        Touch touch = Assert.Single(Touches.Active);
        Assert.Equal((0, TouchPhase.Began, new Vector2(3, 4)), (touch.Finger, touch.Phase, touch.Position));
        host.MoveMouse(new(5, 4));
        host.Step();
        Assert.Equal((TouchPhase.Moved, new Vector2(2, 0)), (Touches.Active[0].Phase, Touches.Active[0].Delta));
        host.Step();
        Assert.Equal(TouchPhase.Stationary, Touches.Active[0].Phase);
        host.ReleaseMouse();
        host.Step();
        Assert.Equal(TouchPhase.Ended, Touches.Active[0].Phase);
        host.PressMouse();
        host.ReleaseMouse();
        host.Step();
        Assert.Equal(TouchPhase.Began, Assert.Single(Touches.Active).Phase);
        host.Step();
        Assert.Equal(TouchPhase.Ended, Touches.Active[0].Phase);
        host.MoveMouse(new(9, 9));
        host.Step();
        Assert.Empty(Touches.Active);
    }

    [Fact]
    public void A_paused_game_does_not_collect_mouse_moves()
    {
        using var host = new HeadlessHost();
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 100_000; i++)
            host.MoveMouse(new(i, 0));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 10_000);
        host.Step();
        Assert.Equal(99_999, Mouse.Position.X);
    }

    /// <summary>Frames take random events by the dozen. The model is the list of events itself.</summary>
    [Fact]
    public void Frames_of_any_length_show_every_event_once_and_in_its_place()
    {
        foreach (int seed in Seeds.Many(25))
        {
            var random = new Random(seed);
            using var host = new HeadlessHost();
            InputState input = Engine.Application.Module<InputState>.Current;
            var down = new HashSet<int>();
            var expected = new List<string>();
            var seen = new List<string>();
            Vector2 mouse = default, wheel = default, turned = default;
            for (int i = 0; i < 300; i++)
            {
                var place = new Vector2(random.Next(1000), random.Next(1000));
                int number = random.Next(4);
                switch (random.Next(8))
                {
                    case 0 or 1:
                        host.MoveMouse(mouse = place);
                        break;
                    case 2 or 3 when number < 3:
                        bool isPress = Toggle(number);
                        expected.Add($"{(isPress ? "down" : "up")} {number} at {mouse}");
                        if (isPress)
                            host.PressMouse(number);
                        else
                            host.ReleaseMouse(number);
                        break;
                    case 4:
                        bool begins = Toggle(10 + number);
                        expected.Add($"{(begins ? "touch" : "lift")} {10 + number} at {place}");
                        host.SetTouch(new() { Finger = 10 + number, Position = place, Phase = begins ? TouchPhase.Began : TouchPhase.Ended });
                        break;
                    case 5 when down.Contains(10 + number):
                        host.SetTouch(new() { Finger = 10 + number, Position = place, Phase = TouchPhase.Moved });
                        break;
                    case 6:
                        bool strikes = Toggle(20 + number);
                        expected.Add($"key {number} {strikes}");
                        if (strikes)
                            host.Press(Key.A + number);
                        else
                            host.Release(Key.A + number);
                        break;
                    case 7:
                        input.TurnWheel(place);
                        turned += place;
                        host.Type($"{i}");
                        expected.Add($"text {i}");
                        break;
                }

                if (random.Next(10) == 0)
                    Step();
            }

            for (int i = 0; i < 300; i++)
                Step();
            Assert.Equal((mouse, turned), (Mouse.Position, wheel));
            Assert.Equal(expected.Order(), seen.Order());
            Assert.Equal(expected.Where(IsText), seen.Where(IsText));
            Assert.Equal(down.Order(), Enumerable.Range(0, 30).Where(i => i < 10 ? Mouse.Held(i) : i >= 20 ? Keyboard.Held(Key.A + i - 20) : Has(i)));

            void Step()
            {
                host.Step();
                wheel += Mouse.Wheel;
                for (int i = 0; i < 3; i++)
                {
                    if (Mouse.Pressed(i) || Mouse.Released(i))
                        seen.Add($"{(Mouse.Pressed(i) ? "down" : "up")} {i} at {Mouse.Position}");
                }

                foreach (Touch touch in Touches.Active.Where(touch => touch.Finger >= 10 && touch.Phase is TouchPhase.Began or TouchPhase.Ended))
                    seen.Add($"{(touch.Phase == TouchPhase.Began ? "touch" : "lift")} {touch.Finger} at {touch.Position}");
                for (int i = 0; i < 4; i++)
                {
                    if (Keyboard.Pressed(Key.A + i))
                        seen.Add($"key {i} True");
                    if (Keyboard.Released(Key.A + i))
                        seen.Add($"key {i} False");
                }

                seen.AddRange(input.Strokes.Where(stroke => stroke.Text.Length > 0).Select(stroke => "text " + stroke.Text));
            }

            bool Toggle(int id) => down.Add(id) || !down.Remove(id);
        }

        static bool IsText(string line) => line.StartsWith("text");
        static bool Has(int finger) => Touches.Active.Any(touch => touch.Finger == finger && touch.Phase is not (TouchPhase.Ended or TouchPhase.Canceled));
    }
}
