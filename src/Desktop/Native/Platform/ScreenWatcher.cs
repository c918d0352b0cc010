using Engine.Application;

namespace Desktop.Native;

/// <summary>Polls the screen size every frame and invokes a callback when it changes.</summary>
internal sealed class ScreenWatcher : IManagedUpdate, IDisposable
{
    private readonly Action changed;
    private int width = Screen.Width, height = Screen.Height;

    public ScreenWatcher(Action changed)
    {
        this.changed = changed;
        Updates.Add(this);
    }

    public void ManagedUpdate()
    {
        if (width == Screen.Width && height == Screen.Height)
            return;
        (width, height) = (Screen.Width, Screen.Height);
        changed();
    }

    public void Dispose() => Updates.Remove(this);
}
