using Engine.Input;
using Engine.Scene;
using Engine.Tests.Ui;
using Engine.Ui;

namespace Engine.Tests.Input;

public sealed class PlayerTests
{
    /// <summary>A player writes a message, sends it, clicks a button six times in half a second, and moves a slider.</summary>
    [Theory]
    [InlineData(16)]
    [InlineData(100)]
    [InlineData(300)]
    [InlineData(1000)]
    public void Slow_frames_lose_nothing_that_a_player_does(int millisecondsPerFrame)
    {
        using var ui = new UiScene();
        var field = ui.Add<SpriteImage>(0, 0, 200, 30).SceneObject.Add<TextField>();
        field.Target = field.SceneObject.Get<SpriteImage>();
        Button send = ui.Add<Button>(0, 100, 100, 30), buy = ui.Add<Button>(0, -100, 100, 30);
        var slider = ui.Add<Slider>(0, 50, 100, 20);
        string sent = "";
        int bought = 0;
        send.Clicked.Add(() => sent += field.Text);
        buy.Clicked.Add(() => bought++);

        var events = new Queue<(int Time, Action Act)>();
        int time = 0;
        Click(field);
        foreach (Key key in (Key[])[Key.H, Key.E, Key.L, Key.L, Key.O])
        {
            After(60, () => ui.Host.Press(key));
            After(0, () => ui.Host.Type(key.ToString()));
            After(50, () => ui.Host.Release(key));
        }

        Click(send);
        for (int i = 0; i < 6; i++)
            Click(buy);
        After(200, () => ui.Host.MoveMouse(UiScene.Middle(slider)));
        After(40, () => ui.Host.PressMouse());
        for (int x = 1; x <= 25; x++)
        {
            int moved = x;
            After(8, () => ui.Host.MoveMouse(UiScene.Middle(slider) + new Vector2(moved, 0)));
        }

        After(30, () => ui.Host.ReleaseMouse());

        for (int now = 0; events.Count > 0; now += millisecondsPerFrame)
        {
            while (events.TryPeek(out var next) && next.Time <= now)
                events.Dequeue().Act();
            ui.Host.Step(millisecondsPerFrame / 1000f);
        }

        ui.Host.Step(frames: 20);
        Assert.Equal(("HELLO", 6), (sent, bought));
        Assert.Equal(0.75f, slider.Value, 0.01f);

        void After(int pause, Action act) => events.Enqueue((time += pause, act));

        void Click(Component target)
        {
            After(20, () => ui.Host.MoveMouse(UiScene.Middle(target)));
            After(10, () => ui.Host.PressMouse());
            After(50, () => ui.Host.ReleaseMouse());
        }
    }
}
