/*
 * Checks the static Input class against a HeadlessHost that plays the part of keyboard, mouse and
 * touch screen. A test queues presses, moves or touches on the host and then calls Step, after
 * which Input reports the new frame. Down and up states belong to a single frame, so the number of
 * steps between assertions matters. Two further tests cover the conversion tables for key codes
 * and touch phases.
 */
using Engine.Hosting;
using Engine.Input;

namespace Client.Tests.Foundation;

public sealed class InputTests
{
    [Fact]
    public void Keys_drive_axes_and_key_code_queries()
    {
        using var host = new HeadlessHost();
        host.Press(Key.A);
        host.Press(Key.RightArrow);
        host.Press(Key.S);
        host.Press(Key.Enter);
        host.Step();
        // A pulls left and RightArrow pulls right, so Horizontal adds up to 0, while S alone gives
        // -1. Axis names are case-sensitive, and the unknown "horizontal" gives 0.
        Assert.Equal((0, -1, 0), (Input.GetAxis("Horizontal"), Input.GetAxis("Vertical"), Input.GetAxis("horizontal")));
        Assert.True(Input.GetKey(KeyCode.Return) && Input.GetKeyDown(KeyCode.Return) && Input.anyKeyDown);
        Assert.False(Input.GetKey(KeyCode.Exclaim) || Input.GetKey(KeyCode.None));

        host.Release(Key.A);
        host.Release(Key.Enter);
        host.Step();
        // RightArrow is still held, so with A released the axis swings to 1. It and S also keep
        // anyKey true after Enter is up.
        Assert.Equal(1, Input.GetAxis("Horizontal"));
        Assert.True(Input.GetKeyUp(KeyCode.Return) && !Input.GetKey(KeyCode.Return) && Input.anyKey && !Input.anyKeyDown);
    }

    [Fact]
    public void Every_key_has_one_code()
    {
        Key[] reached = [.. Enum.GetValues<KeyCode>().Select(code => code.ConvertKey()).Where(key => key != Key.None).Order()];
        // Comparing sorted sequences proves more than coverage: a key reached from two codes would
        // appear twice and fail the test.
        Assert.Equal(Enum.GetValues<Key>().Where(key => key != Key.None), reached);
        Assert.Equal((Key.Digit7, Key.Numpad7, Key.F12, Key.None),
            (KeyCode.Alpha7.ConvertKey(), KeyCode.Keypad7.ConvertKey(), KeyCode.F12.ConvertKey(), KeyCode.F13.ConvertKey()));
    }

    [Fact]
    public void The_first_touch_acts_as_the_mouse()
    {
        using var host = new HeadlessHost();
        host.MoveMouse(new(5, 6));
        host.Step();
        Assert.Equal(new Vector3(5, 6, 0), Input.mousePosition);
        Assert.False(Input.GetKey(KeyCode.Mouse0));

        host.SetTouch(new() { Finger = 3, Position = new(100, 200), Radius = new(3, 4), Phase = Engine.Input.TouchPhase.Began });
        host.Step(0.5f);
        Assert.Equal(new Vector3(100, 200, 0), Input.mousePosition);
        Assert.True(Input.GetMouseButton(0) && Input.GetMouseButtonDown(2) && Input.GetKey(KeyCode.Mouse1) && !Input.GetMouseButtonUp(0));
        Touch touch = Assert.Single(Input.touches);
        // The radius is the length of the vector (3, 4), which is 5, and deltaTime is the 0.5
        // passed to Step.
        Assert.Equal((3, TouchPhase.Began, 5, 0.5f, 1), (touch.fingerId, touch.phase, touch.radius, touch.deltaTime, touch.maximumPossiblePressure));
        // An index beyond the current touches gives a default Touch instead of an exception.
        Assert.Equal(default, Input.GetTouch(2));

        host.SetTouch(new() { Finger = 3, Phase = Engine.Input.TouchPhase.Ended });
        host.Step();
        Assert.True(Input.GetMouseButtonUp(0));
        // An ended touch stays visible for the frame in which it ends, so a second step is needed
        // before the count falls to 0.
        host.Step();
        Assert.Equal(0, Input.touchCount);
    }

    [Fact]
    public void A_click_of_the_mouse_is_a_touch()
    {
        using var host = new HeadlessHost();
        host.MoveMouse(new(5, 6));
        host.PressMouse();
        host.Step();
        Assert.True(Input.GetMouseButtonDown(0) && Input.anyKeyDown);
        host.ReleaseMouse();
        host.Step();
        Assert.True(Input.GetMouseButtonUp(0));
    }

    /// <summary>
    /// The index is the engine's numeric phase: 1 gives Began and 5 gives Stationary, while 0, 4
    /// and 6 all become Canceled.
    /// </summary>
    [Fact]
    public void Engine_touch_phases_are_converted() =>
        Assert.Equal(
            [TouchPhase.Canceled, TouchPhase.Began, TouchPhase.Moved, TouchPhase.Ended, TouchPhase.Canceled, TouchPhase.Stationary, TouchPhase.Canceled],
            Enumerable.Range(0, 7).Select(phase => ((Engine.Input.TouchPhase)phase).ConvertTouchPhase()));
}
