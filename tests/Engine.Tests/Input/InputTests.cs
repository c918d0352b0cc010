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
    public void A_double_click_counts_although_the_mouse_trembles()
    {
        using var host = new HeadlessHost();
        Engine.Application.Module<InputState>.Current.SetButton(0, isDown: true, clicks: 2);
        host.MoveMouse(new(1, 0));
        host.Step();
        Assert.Equal((TouchPhase.Began, 2), (Touches.Active[0].Phase, Touches.Active[0].TapCount));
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

    [Fact]
    public void Clicks_and_taps_that_come_faster_than_frames_delay_neither_keys_nor_the_last_click()
    {
        using var host = new HeadlessHost();
        for (int frame = 0; frame < 600; frame++)
        {
            for (int i = 0; i < 2; i++)
            {
                host.PressMouse();
                host.ReleaseMouse();
                host.Press(Key.B);
                host.Release(Key.B);
            }

            host.Step();
        }

        host.Press(Key.A);
        host.Step();
        Assert.Equal((true, false), (Keyboard.Pressed(Key.A), Keyboard.Pressed(Key.B)));
        host.Step(frames: 20);
        Assert.Empty(Touches.Active);
    }
}
