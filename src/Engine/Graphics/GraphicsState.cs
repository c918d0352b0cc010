using Engine.Application;
using Engine.Assets;

namespace Engine.Graphics;

/// <summary>The shared graphics state: the device, the screen's render target, built-in textures and materials, and global shader values.</summary>
internal sealed class GraphicsState
{
    private readonly ScreenState screen;
    private readonly Dictionary<string, Texture> solidTextures = [];
    private readonly Dictionary<string, Material> materials = [];
    private readonly List<string> captures = [];
    private TargetTexture? surface;
    private Mesh? fullScreen;

    public GraphicsState(Clocks clocks, ScreenState screen, DeviceInfo device, GlDevice? glDevice)
    {
        (this.screen, Device) = (screen, glDevice);
        Targets = new(clocks);
        if (glDevice == null)
            return;
        DrawContext = new(this, glDevice, clocks);
        device.GraphicsName = glDevice.Name;
        device.GraphicsMegabytes = glDevice.Megabytes;
        device.ShaderLevel = glDevice.ShaderLevel;
    }

    /// <summary>The OpenGL device; null in a host that doesn't draw, where textures live in CPU memory only.</summary>
    public GlDevice? Device { get; }

    /// <summary>False when there is no OpenGL context and drawing is skipped.</summary>
    public bool HasContext => Device != null;

    /// <summary>Issues the draw calls; null without an OpenGL context.</summary>
    public DrawContext? DrawContext { get; }

    /// <summary>Set by the host to present the finished frame in its window.</summary>
    public Action<TargetTexture>? Present { get; set; }

    /// <summary>Draw calls of the last frame.</summary>
    public int DrawCalls { get; private set; }

    public PropertyValues Globals { get; } = new();
    public KeywordSet Keywords { get; } = new();
    public TargetPool Targets { get; }
    public Texture White => SolidTexture("white");

    /// <summary>A quad that covers the whole render target, in clip space.</summary>
    public Mesh FullScreen => fullScreen ??= new()
    {
        Name = "FullScreen",
        Positions = [new(-1, -1, 0), new(-1, 1, 0), new(1, 1, 0), new(1, -1, 0)],
        Uv = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)],
        Triangles = [0, 1, 2, 0, 2, 3],
    };

    /// <summary>The off-screen render target that stands for the screen. Its size is the game's resolution, which may differ from the window's.</summary>
    public TargetTexture Surface => surface ??= new(screen.Width, screen.Height, 24) { Name = "Screen" };

    /// <summary>Set by the host while the window can't be seen.</summary>
    public bool IsScreenHidden { get; set; }

    /// <summary>Whether this frame's screen image is shown or captured.</summary>
    public bool NeedsScreenImage => !IsScreenHidden || captures.Count > 0;

    /// <summary>A shared single-colour texture: "white", "black", "gray" or "clear", or "far" for a depth texture at the far plane.</summary>
    public Texture SolidTexture(string name)
    {
        if (solidTextures.TryGetValue(name, out Texture? cached) && cached != null)
            return cached;
        Color32 color = name switch
        {
            "white" or "far" => new(255, 255, 255),
            "black" => new(0, 0, 0),
            "gray" => new(128, 128, 128),
            "clear" => default,
            _ => throw new InvalidDataException($"There is no built-in texture \"{name}\", only white, black, gray and clear; references begin with @ or !."),
        };
        var texture = new Texture(4, 4, name == "far" ? PixelFormat.Depth24 : PixelFormat.Rgba8) { Name = name };
        Span<Color32> pixels = stackalloc Color32[16];
        pixels.Fill(color);
        texture.Write(pixels);
        return solidTextures[name] = texture;
    }

    public Shader? FindShader(string name)
    {
        ArgumentNullException.ThrowIfNull(name);
        AssetStore store = Module<AssetStore>.Current;
        foreach (Bundle bundle in store.Bundles)
        {
            if (FindShader(bundle.Source, name) is { } found)
                return found;
        }

        return FindShader(store.BuiltIns, name);
    }

    /// <summary>The shared material of a built-in shader, without values of its own.</summary>
    public Material MaterialOf(string shader)
    {
        // The bundle that the shader came from may have been unloaded.
        if (!materials.TryGetValue(shader, out Material? material) || material == null || material.Shader == null)
        {
            Shader found = FindShader(shader)
                ?? throw new FileNotFoundException($"The built-in shader \"{shader}\" is missing: the folder \"resources\" belongs beside the program.");
            materials[shader] = material = new Material(found) { Name = shader };
        }

        return material;
    }

    public void CaptureLater(string path) => captures.Add(path);

    /// <summary>Deletes queued GPU objects, follows a screen resize and clears the screen. Called before the first camera draws.</summary>
    public void BeginFrame()
    {
        if (DrawContext is not { } drawContext)
            return;
        drawContext.Device.DeleteQueued();
        bool isResizing = surface != null && new Int2(surface.Width, surface.Height) != TargetTexture.Limit(screen.Width, screen.Height);
        Targets.Trim(isResizing);
        if (isResizing)
        {
            surface!.Remove();
            surface = null;
        }

        drawContext.SetTarget(Surface, Surface.Depth);
        drawContext.Clear(Color.Black, depth: true);
    }

    /// <summary>Saves the requested screenshots and presents the finished frame.</summary>
    public void EndFrame()
    {
        foreach (string path in captures)
        {
            try
            {
                File.WriteAllBytes(path, Surface.ToPng());
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException or ArgumentException)
            {
                Log.Error($"The screenshot can't be saved: {e.Message}");
            }
        }

        captures.Clear();
        if (DrawContext is not { } drawContext)
            return;
        drawContext.EndFrame();
        if (!IsScreenHidden)
            Present?.Invoke(Surface);
        DrawCalls = drawContext.Device.DrawCalls;
        drawContext.Device.DrawCalls = 0;
    }

    private static Shader? FindShader(AssetSource assets, string name)
    {
        foreach (string path in assets.Index.Paths)
        {
            if (path.EndsWith(".shader", StringComparison.OrdinalIgnoreCase) && assets.Get(path).Asset is Shader shader && shader.Name == name)
                return shader;
        }

        return null;
    }
}
