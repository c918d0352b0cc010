namespace Engine.Application;

/// <summary>The surface that frames are rendered to. Coordinates are in pixels from the bottom left.</summary>
public static class Screen
{
    /// <summary>The render width in pixels.</summary>
    public static int Width => State.Width;
    /// <summary>The render height in pixels.</summary>
    public static int Height => State.Height;
    /// <summary>The area not covered by a notch or system UI, in screen pixels.</summary>
    public static Rect SafeArea => State.SafeArea;
    /// <summary>The resolution of the display that the window is on.</summary>
    public static Int2 DisplaySize => State.DisplaySize;
    /// <summary>The screen orientation, derived from the aspect ratio until it is set. Setting it does not rotate anything.</summary>
    public static ScreenSide Side { get => State.Side; set => State.ChosenSide = value; }
    /// <summary>Whether the window fills its display.</summary>
    public static bool FullScreen { get => State.FullScreen; set => State.FullScreen = value; }

    private static ScreenState State => Module<ScreenState>.Current;

    /// <summary>Sets the render resolution without resizing the window. Later window resizes keep the ratio between the two.</summary>
    public static void SetResolution(int width, int height)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(width, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(height, 1);
        State.SetResolution(width, height);
    }
}

/// <summary>A screen orientation.</summary>
public enum ScreenSide
{
    /// <summary>Upright.</summary>
    Portrait,
    /// <summary>Upright, rotated by 180 degrees.</summary>
    PortraitUpsideDown,
    /// <summary>Landscape, with the device on its left side.</summary>
    LandscapeLeft,
    /// <summary>Landscape, with the device on its right side.</summary>
    LandscapeRight,
}
