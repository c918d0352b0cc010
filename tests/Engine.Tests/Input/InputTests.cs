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
}
