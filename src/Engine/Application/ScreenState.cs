namespace Engine.Application;

/// <summary>The state behind <see cref="Screen"/>: the window's size in pixels and the render resolution.</summary>
internal sealed class ScreenState(int width, int height)
{
    private float factorX = 1, factorY = 1;
    private bool fullScreen;

    public Int2 Window { get; private set; } = new(width, height);
    public int Width { get; private set; } = width;
    public int Height { get; private set; } = height;

    /// <summary>The safe area in window pixels; null means the whole window.</summary>
    public Rect? WindowSafeArea { get; set; }
    public Int2? Display { get; set; }
    public ScreenSide? ChosenSide { get; set; }

    /// <summary>The host's callback for switching the window to or from full screen.</summary>
    public Action<bool>? ApplyFullScreen { get; set; }

    /// <summary>Raised when the resolution is set or the window is resized.</summary>
    public event Action? Resized;

    public Int2 DisplaySize => Display ?? Window;
    public ScreenSide Side => ChosenSide ?? (Height > Width ? ScreenSide.Portrait : ScreenSide.LandscapeLeft);

    public Rect SafeArea
    {
        get
        {
            Rect area = WindowSafeArea ?? new Rect(0, 0, Window.X, Window.Y);
            float x = (float)Width / Window.X, y = (float)Height / Window.Y;
            return new(area.X * x, area.Y * y, area.Width * x, area.Height * y);
        }
    }

    public bool FullScreen
    {
        get => fullScreen;
        set
        {
            fullScreen = value;
            ApplyFullScreen?.Invoke(value);
        }
    }

    public void SetResolution(int width, int height)
    {
        (Width, Height) = (width, height);
        factorX = (float)width / Window.X;
        factorY = (float)height / Window.Y;
        Resized?.Invoke();
    }

    public void ResizeWindow(int width, int height)
    {
        // A minimised window reports a size of 0; keep the previous resolution.
        if (width < 1 || height < 1)
            return;
        Window = new(width, height);
        Width = Math.Max(1, (int)MathF.Round(width * factorX));
        Height = Math.Max(1, (int)MathF.Round(height * factorY));
        Resized?.Invoke();
    }
}
