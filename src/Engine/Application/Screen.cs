namespace Engine.Application;

/// <summary>The drawing surface, in pixels; its points count from the bottom left.</summary>
public static class Screen
{
    /// <summary>The surface's width.</summary>
    public static int Width => State.Width;
    /// <summary>The surface's height.</summary>
    public static int Height => State.Height;
    /// <summary>The part that nothing covers.</summary>
    public static Rect SafeArea => State.SafeArea;
    /// <summary>The size of the display on which the window stands.</summary>
    public static Int2 DisplaySize => State.DisplaySize;
    /// <summary>How the device is held; setting it moves nothing.</summary>
    public static ScreenSide Side { get => State.Side; set => State.ChosenSide = value; }
    /// <summary>Whether the window fills its display.</summary>
    public static bool FullScreen { get => State.FullScreen; set => State.FullScreen = value; }

    private static ScreenState State => Module<ScreenState>.Current;

    /// <summary>Changes the surface's size, not the window's; when the window is resized, the factor between the two stays.</summary>
    public static void SetResolution(int width, int height)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(width, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(height, 1);
        State.SetResolution(width, height);
    }
}

/// <summary>How a device is held.</summary>
public enum ScreenSide
{
    /// <summary>Upright.</summary>
    Portrait,
    /// <summary>Upright, the top below.</summary>
    PortraitUpsideDown,
    /// <summary>On its left side.</summary>
    LandscapeLeft,
    /// <summary>On its right side.</summary>
    LandscapeRight,
}
