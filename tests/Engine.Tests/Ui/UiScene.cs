using Engine.Hosting;
using Engine.Scene;
using Engine.Ui;

namespace Engine.Tests.Ui;

/// <summary>A headless host with a canvas, and helpers that simulate mouse and keyboard input.</summary>
internal sealed class UiScene : IDisposable
{
    public UiScene(int width = 400, int height = 300, bool drawing = false)
    {
        Host = new HeadlessHost(new HostSettings { Width = width, Height = height }, drawing);
        Canvas = new SceneObject("canvas").Add<Canvas>();
    }

    public HeadlessHost Host { get; }

    public Canvas Canvas { get; }

    /// <summary>Adds an object with a component, positioned relative to the parent's top left corner.</summary>
    public T Add<T>(float x, float y, float width, float height, Component? parent = null) where T : Component
    {
        var o = new SceneObject(typeof(T).Name, (parent ?? Canvas).Transform);
        if (typeof(Control).IsAssignableFrom(typeof(T)))
            o.Add<TextureImage>();
        T added = o.Add<T>();
        UiRectangle rectangle = o.Get<UiRectangle>() ?? o.Add<UiRectangle>();
        rectangle.AnchorMin = rectangle.AnchorMax = rectangle.Pivot = new(0, 1);
        rectangle.AnchoredPosition = new(x, -y);
        rectangle.SizeDifference = new(width, height);
        return added;
    }

    public static Vector2 Middle(Component c)
    {
        var corners = new Vector3[4];
        c.SceneObject.Get<UiRectangle>()!.GetCorners(corners);
        Vector3 middle = (corners[0] + corners[2]) / 2;
        return new(middle.X, middle.Y);
    }

    public void Press(Vector2 place)
    {
        Host.MoveMouse(place);
        Host.PressMouse();
        Host.Step();
    }

    public void MoveTo(Vector2 place)
    {
        Host.MoveMouse(place);
        Host.Step();
    }

    public void Release()
    {
        Host.ReleaseMouse();
        Host.Step();
    }

    public void Click(Component target, Vector2 beside = default)
    {
        Press(Middle(target) + beside);
        Release();
    }

    public void Strike(Engine.Input.Key key, params Engine.Input.Key[] held)
    {
        foreach (var other in held)
            Host.Press(other);
        Host.Press(key);
        Host.Step();
        Host.Release(key);
        foreach (var other in held)
            Host.Release(other);
        Host.Step();
    }

    public void Dispose() => Host.Dispose();
}
