using Engine.Application;
using Engine.Graphics;
using SDL;
using Silk.NET.Core.Contexts;
using static SDL.SDL3;

namespace Engine.Hosting;

/// <summary>The SDL window and its OpenGL context.</summary>
internal sealed unsafe class GraphicsWindow : INativeContext, IDisposable
{
    private const string OffScreen = "offscreen";

    private readonly SDL_Window* window;
    private readonly SDL_GLContextState* context;

    private GraphicsWindow(string title, int width, int height, SDL_WindowFlags flags)
    {
        Set(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        Set(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        Set(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        Set(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, (int)SDL_GLContextFlag.SDL_GL_CONTEXT_FORWARD_COMPATIBLE_FLAG);
        window = SDL_CreateWindow(title, width, height, flags | SDL_WindowFlags.SDL_WINDOW_OPENGL);
        context = window == null ? null : SDL_GL_CreateContext(window);
        if (context == null)
        {
            string why = SDL_GetError() ?? "";
            Dispose();
            throw new NoGraphicsException($"OpenGL 3.3 is needed: install the graphics driver ({why})", "libgl1 libegl1");
        }

        Card = new GlDevice(this);
        SDL_GL_SetSwapInterval(1);
    }

    public GlDevice Card { get; }

    /// <summary>True if SDL uses its offscreen driver, so that nothing is displayed.</summary>
    public bool IsOffScreen { get; } = SDL_GetCurrentVideoDriver() == OffScreen;

    /// <summary>Whether the window is minimised, hidden or fully covered.</summary>
    public bool IsHidden =>
        (SDL_GetWindowFlags(window) & (SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_OCCLUDED)) != 0;

    /// <summary>The display's refresh rate in hertz; 60 if unknown.</summary>
    public float RefreshRate
    {
        get
        {
            SDL_DisplayMode* mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(window));
            return mode == null || mode->refresh_rate < 1 ? 60 : mode->refresh_rate;
        }
    }

    /// <summary>The size in window coordinates, which mouse events use. Differs from <see cref="Pixels"/> on high-DPI displays.</summary>
    public Int2 Size
    {
        get
        {
            int width, height;
            SDL_GetWindowSize(window, &width, &height);
            return new(width, height);
        }
    }

    /// <summary>The framebuffer size in pixels.</summary>
    public Int2 Pixels
    {
        get
        {
            int width, height;
            SDL_GetWindowSizeInPixels(window, &width, &height);
            return new(width, height);
        }
    }

    public Int2? Display
    {
        get
        {
            SDL_DisplayMode* mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(window));
            return mode == null ? null : new(mode->w, mode->h);
        }
    }

    /// <summary>The area not covered by a notch or system UI, in pixels from the bottom left.</summary>
    public Rect SafeArea
    {
        get
        {
            SDL_Rect area;
            Int2 size = Size, pixels = Pixels;
            if (!SDL_GetWindowSafeArea(window, &area) || size.X < 1 || size.Y < 1)
                return new(0, 0, pixels.X, pixels.Y);
            float x = (float)pixels.X / size.X, y = (float)pixels.Y / size.Y;
            return new(area.x * x, (size.Y - area.y - area.h) * y, area.w * x, area.h * y);
        }
    }

    /// <summary>True if the SDL library is there.</summary>
    private static bool IsInstalled { get; } = CanCallSdl();

    /// <summary>Opens a window, falling back to offscreen rendering if there is no display.</summary>
    /// <param name="fitsDisplay">Whether to scale the size as the display scales its content, up to nine tenths of the usable screen.</param>
    public static GraphicsWindow Open(string title, int width, int height, bool fitsDisplay)
    {
        if (!Begin())
            BeginOffScreen();
        if (fitsDisplay && SDL_GetCurrentVideoDriver() != OffScreen)
            (width, height) = FitDisplay(width, height);
        var opened = new GraphicsWindow(title, width, height, SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);
        // Limits resizing by the player, but never overrides a smaller requested size.
        const int minSide = 320;
        SDL_SetWindowMinimumSize(opened.window, Math.Min(width, minSide), Math.Min(height, minSide));
        return opened;
    }

    /// <summary>Creates an OpenGL context without a visible window. On Linux this needs no display.</summary>
    public static GraphicsWindow OpenHidden()
    {
        // Only Linux uses the offscreen driver; on other systems a hidden window is enough.
        if (OperatingSystem.IsLinux())
            BeginOffScreen();
        else if (!Begin())
            throw new NoGraphicsException($"Graphics can't be initialized: {SDL_GetError()}");
        return new("", 16, 16, SDL_WindowFlags.SDL_WINDOW_HIDDEN);
    }

    /// <summary>Names the application for the system's lists of windows and of sound sources. Must be called before a window opens.</summary>
    public static void SetApplication(string name, string? version, string? identifier)
    {
        if (IsInstalled)
            SDL_SetAppMetadata(name, version, identifier);
    }

    /// <summary>Shows an error in a message box and waits until the player closes it. Works without a window, but not without a display.</summary>
    public static void ShowError(string title, string text)
    {
        if (IsInstalled)
            SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, text, null);
    }

    public static void KeepAwake(bool on) => _ = on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();

    /// <summary>Opens a URL in the system's default application; logs an error and returns false on failure.</summary>
    public static bool OpenUrl(string address)
    {
        if (SDL_OpenURL(address))
            return true;
        Log.Error($"{address} can't be opened: {SDL_GetError()}.{(OperatingSystem.IsLinux() ? " On Debian, install the package xdg-utils." : "")}");
        return false;
    }

    public static string ReadClipboard() => SDL_GetClipboardText() ?? "";

    public static void WriteClipboard(string text) => SDL_SetClipboardText(text);

    public void SetIcon(Texture icon)
    {
        Color32[] pixels = icon.Read();
        for (int y = 0; y < icon.Height / 2; y++)
        {
            for (int x = 0; x < icon.Width; x++)
            {
                int low = y * icon.Width + x, high = (icon.Height - 1 - y) * icon.Width + x;
                (pixels[low], pixels[high]) = (pixels[high], pixels[low]);
            }
        }

        fixed (Color32* first = pixels)
        {
            SDL_Surface* surface = SDL_CreateSurfaceFrom(
                icon.Width, icon.Height, SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888, (nint)first, icon.Width * sizeof(Color32));
            SDL_SetWindowIcon(window, surface);
            SDL_DestroySurface(surface);
        }
    }

    public void SetFullScreen(bool on)
    {
        if (!SDL_SetWindowFullscreen(window, on))
            Log.Warning($"The window can't change to {(on ? "full screen" : "a window")}: {SDL_GetError()}.");
    }

    /// <summary>Starts text input and places the IME window next to the area (pixels from the bottom left). Null stops text input.</summary>
    public void SetTyping(Rect? area)
    {
        if (area is not { } place)
        {
            SDL_StopTextInput(window);
            return;
        }

        Int2 size = Size, pixels = Pixels;
        float x = (float)size.X / Math.Max(1, pixels.X), y = (float)size.Y / Math.Max(1, pixels.Y);
        var rectangle = new SDL_Rect
        {
            x = (int)(place.X * x),
            y = size.Y - (int)((place.Y + place.Height) * y),
            w = (int)(place.Width * x),
            h = (int)(place.Height * y),
        };
        SDL_SetTextInputArea(window, &rectangle, 0);
        // Restarting text input would cancel the IME composition in progress.
        if (!SDL_TextInputActive(window))
            SDL_StartTextInput(window);
    }

    /// <summary>Presents a rendered frame in the window.</summary>
    public void Show(TargetTexture frame)
    {
        if (IsOffScreen)
            return;
        Card.Present(frame.GetGpuTexture(Card), Pixels);
        SDL_GL_SwapWindow(window);
    }

    public nint GetProcAddress(string proc, int? slot = null) => SDL_GL_GetProcAddress(proc);

    public bool TryGetProcAddress(string proc, out nint address, int? slot = null) => (address = SDL_GL_GetProcAddress(proc)) != 0;

    public void Dispose()
    {
        Card?.Close();
        if (context != null)
            SDL_GL_DestroyContext(context);
        if (window != null)
            SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    private static (int Width, int Height) FitDisplay(int width, int height)
    {
        SDL_DisplayID display = SDL_GetPrimaryDisplay();
        SDL_Rect usable;
        float scale = SDL_GetDisplayContentScale(display);
        if (scale <= 0 || !SDL_GetDisplayUsableBounds(display, &usable))
            return (width, height);
        // The title bar is outside this size: without room for it, Windows puts it above the screen. The shape stays, or a UI would lose its edges.
        scale = Math.Min(scale, Math.Min(usable.w * 0.9f / width, usable.h * 0.9f / height));
        return ((int)(width * scale), (int)(height * scale));
    }

    private static void BeginOffScreen()
    {
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, OffScreen);
        bool begun = Begin();
        string why = SDL_GetError() ?? "";
        SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
        if (!begun)
            throw new NoGraphicsException($"Offscreen rendering is unavailable ({why})", "libgl1 libegl1");
    }

    private static bool CanCallSdl()
    {
        try
        {
            return SDL_GetVersion() > 0;
        }
        catch (DllNotFoundException)
        {
            return false;
        }
    }

    private static bool Begin()
    {
        if (!IsInstalled)
            throw new NoGraphicsException("The SDL3 library is missing from the application folder: reinstall the application");
        return SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    private static void Set(SDL_GLAttr attribute, int value) => SDL_GL_SetAttribute(attribute, value);
}
