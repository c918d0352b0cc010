namespace Engine.Input;

/// <summary>Which of a set of keys or buttons are held in this frame, and which have been pressed or released since the previous one.</summary>
internal sealed class ButtonStates(int count)
{
    private readonly bool[] held = new bool[count], pressed = new bool[count], released = new bool[count];

    public bool AnyHeld => held.AsSpan().Contains(true);
    public bool AnyPressed => pressed.AsSpan().Contains(true);
    public bool AnyChanged => AnyPressed || released.AsSpan().Contains(true);

    public bool Held(int i) => (uint)i < (uint)held.Length && held[i];
    public bool Pressed(int i) => (uint)i < (uint)pressed.Length && pressed[i];
    public bool Released(int i) => (uint)i < (uint)released.Length && released[i];

    public void Set(int i, bool isDown)
    {
        if ((uint)i >= (uint)held.Length || held[i] == isDown)
            return;
        held[i] = isDown;
        (isDown ? pressed : released)[i] = true;
    }

    public void ReleaseAll()
    {
        for (int i = 0; i < held.Length; i++)
            Set(i, isDown: false);
    }

    public void BeginFrame()
    {
        Array.Clear(pressed);
        Array.Clear(released);
    }
}
