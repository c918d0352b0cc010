namespace Engine.Input;

/// <summary>The held, pressed and released states of a set of keys or buttons. Changes become visible at the next <see cref="Advance"/>.</summary>
internal sealed class ButtonStates(int count)
{
    private readonly bool[] down = new bool[count], wentDown = new bool[count], wentUp = new bool[count];
    private readonly bool[] held = new bool[count], pressed = new bool[count], released = new bool[count];

    public bool AnyHeld { get; private set; }
    public bool AnyPressed { get; private set; }

    /// <summary>Whether there are changes that have not been published to a frame yet.</summary>
    public bool HasNews => wentDown.AsSpan().Contains(true) || wentUp.AsSpan().Contains(true);

    public bool Held(int i) => (uint)i < (uint)held.Length && held[i];
    public bool Pressed(int i) => (uint)i < (uint)pressed.Length && pressed[i];
    public bool Released(int i) => (uint)i < (uint)released.Length && released[i];

    /// <summary>The live state, including events that have not been published to a frame yet.</summary>
    public bool IsDown(int i) => down[i];

    public void Set(int i, bool isDown)
    {
        if ((uint)i >= (uint)down.Length || down[i] == isDown)
            return;
        down[i] = isDown;
        (isDown ? wentDown : wentUp)[i] = true;
    }

    public void ReleaseAll()
    {
        for (int i = 0; i < down.Length; i++)
            Set(i, isDown: false);
    }

    public void Advance()
    {
        down.CopyTo(held, 0);
        wentDown.CopyTo(pressed, 0);
        wentUp.CopyTo(released, 0);
        Array.Clear(wentDown);
        Array.Clear(wentUp);
        AnyHeld = Array.IndexOf(held, true) >= 0;
        AnyPressed = Array.IndexOf(pressed, true) >= 0;
    }
}
