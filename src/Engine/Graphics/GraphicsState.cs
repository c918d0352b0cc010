using System.Runtime.CompilerServices;
using Engine.Application;
using Engine.Assets;

namespace Engine.Graphics;

/// <summary>What drawing shares: the card, the screen's surface, common textures and materials, global values.</summary>
internal sealed class GraphicsState
{
    private static readonly int view = Shader.Property("_View"), projection = Shader.Property("_Projection"),
        cameraPosition = Shader.Property("_CameraPosition"), time = Shader.Property("_Time"), source = Shader.Property("_SourceTex");

    private readonly Clocks clocks;
    private readonly ScreenState screen;
    private readonly Dictionary<string, Texture> plainTextures = [];
    private readonly Dictionary<string, Material> materials = [];
    private readonly List<string> captures = [];
    private TargetTexture? surface;
    private Mesh? fullScreen;

    public GraphicsState(Clocks clocks, ScreenState screen, DeviceFacts device, GraphicsCard? card)
    {
        (this.clocks, this.screen, Card) = (clocks, screen, card);
        Targets = new(clocks);
        if (card == null)
            return;
        device.GraphicsName = card.Name;
        device.GraphicsMegabytes = card.Megabytes;
        device.ShaderLevel = card.ShaderLevel;
    }

    /// <summary>What draws; without it all works in memory.</summary>
    public GraphicsCard? Card { get; }

    /// <summary>Whether pictures are really drawn.</summary>
    public bool HasContext => Card != null;

    /// <summary>Who shows the complete picture.</summary>
    public Action<TargetTexture>? Show { get; set; }

    /// <summary>Draw calls of the last frame.</summary>
    public int DrawCalls { get; private set; }

    public PropertyValues Globals { get; } = new();
    public KeywordSet Keywords { get; } = new();
    public TargetPool Targets { get; }
    public Texture White => PlainTexture("white");

    /// <summary>Two triangles over a whole target.</summary>
    public Mesh FullScreen => fullScreen ??= new()
    {
        Name = "FullScreen",
        Positions = [new(-1, -1, 0), new(-1, 1, 0), new(1, 1, 0), new(1, -1, 0)],
        Uv = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)],
        Triangles = [0, 1, 2, 0, 2, 3],
    };

    /// <summary>The picture of the screen, in the size that the program wants.</summary>
    public TargetTexture Surface => surface ??= new(screen.Width, screen.Height, 24) { Name = "Screen" };

    /// <summary>A texture of one colour: "white", "black", "gray" or "clear"; "far" is the greatest depth.</summary>
    public Texture PlainTexture(string name)
    {
        if (plainTextures.TryGetValue(name, out Texture? there) && there != null)
            return there;
        Color32 color = name switch
        {
            "white" or "far" => new(255, 255, 255),
            "black" => new(0, 0, 0),
            "gray" => new(128, 128, 128),
            "clear" => default,
            _ => throw new InvalidDataException($"There is no plain texture \"{name}\", only white, black, gray and clear; references begin with @ or !."),
        };
        var made = new Texture(4, 4, name == "far" ? PixelFormat.Depth24 : PixelFormat.Rgba8) { Name = name };
        Span<Color32> pixels = stackalloc Color32[16];
        pixels.Fill(color);
        made.Write(pixels);
        return plainTextures[name] = made;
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
        if (!materials.TryGetValue(shader, out Material? material) || material == null)
        {
            Shader found = FindShader(shader) ?? throw new FileNotFoundException($"The built-in shader \"{shader}\" is missing: the folder \"resources\" belongs beside the program.");
            materials[shader] = material = new Material(found) { Name = shader };
        }

        return material;
    }

    /// <summary>Lets a shader read a texture; for a missing one white, for a missing shadow none.</summary>
    public void UseTexture(GraphicsCard card, int unit, bool compares, Texture? texture)
    {
        if (texture == null || compares && !CardFormat.Of(texture.Format).IsDepth)
            texture = PlainTexture(compares ? "far" : "white");
        card.UseTexture(unit, texture.Take(card), compares);
    }

    /// <summary>Where the next draw calls go, and from where they are seen.</summary>
    public DrawAim Aim { get; private set; }

    public void SetAim(in DrawAim aim)
    {
        SetTarget(aim.Color, aim.Depth);
        SetViewport(aim.Viewport);
        SetCamera(aim.View, aim.Projection, aim.Position);
    }

    /// <summary>Draws into these from now on, all over them; one that holds depth is the depth in either place.</summary>
    public void SetTarget(TargetTexture? color, TargetTexture? depth)
    {
        if (color is { IsDepth: true })
            (color, depth) = (null, color);
        if (Card is not { } card || (color ?? depth) is not { IsRemoved: false } any)
            return;
        Aim = Aim with { Color = color, Depth = depth };
        card.Bind(color?.TakeToDraw(card), depth?.TakeToDraw(card));
        SetViewport(new(0, 0, any.Width, any.Height));
    }

    /// <summary>Fills the whole target; null keeps the colours.</summary>
    public void Clear(Color? color, bool depth)
    {
        if (color != null || depth)
            Card?.Clear(color, depth);
    }

    public void SetViewport(IntRect area)
    {
        Aim = Aim with { Viewport = area };
        Card?.SetViewport(area);
    }

    public void SetCamera(in Matrix4 view, in Matrix4 projection, Vector3 position)
    {
        Aim = Aim with { View = view, Projection = projection, Position = position };
        Globals.Set(GraphicsState.view, view);
        Globals.Set(GraphicsState.projection, projection);
        Globals.Set(cameraPosition, new Vector4(position, 1));
        Globals.Set(time, (float)clocks.Now);
    }

    /// <summary>Draws a part of a geometry with one pass of a material, once or at many places.</summary>
    public void Draw(Geometry geometry, int firstIndex, int indexCount, Material material, ShaderPass pass, in DrawValues values, InstanceBuffer? instances = null)
    {
        if (Card is not { } card)
            return;
        ProgramKind kind = instances != null ? ProgramKind.Instanced : values.Bones.Length > 0 ? ProgramKind.Skinned : ProgramKind.Plain;
        if (pass.Program(card, material.Variant(Keywords), kind) is not { } program)
            return;
        program.Use(this, material, values);
        if (kind == ProgramKind.Skinned)
            card.SetBones(values.Bones.Span);
        card.Use(pass.State, IsMirrored(values.Place), values.Clip != DrawValues.Unclipped);
        card.Draw(geometry, firstIndex, indexCount, instances, instances is { HasValues: false } ? InstanceOf(material, values) : default);
    }

    /// <summary>The value closest by: of the renderer, the material, all, the shader. A null reference without any.</summary>
    public ref PropertyValue Find(int id, Material material, PropertyBlock? block)
    {
        if (block != null)
        {
            ref PropertyValue own = ref block.Values.Find(id);
            if (!Unsafe.IsNullRef(ref own))
                return ref own;
        }

        ref PropertyValue value = ref material.Values.Find(id);
        if (Unsafe.IsNullRef(ref value))
            value = ref Globals.Find(id);
        if (Unsafe.IsNullRef(ref value))
            value = ref material.Shader.Defaults.Find(id);
        return ref value;
    }

    /// <summary>One of many: its place, and the values that the shader takes from each.</summary>
    public Instance InstanceOf(Material material, in DrawValues values)
    {
        var instance = new Instance { Place = values.Place };
        foreach (InstanceProperty property in material.Shader.PerInstance)
        {
            ref PropertyValue value = ref Find(property.Id, material, values.Block);
            if (!Unsafe.IsNullRef(ref value))
                instance.Set(property, value.Vector);
        }

        return instance;
    }

    /// <summary>One quad over the whole target, whatever its depth. Afterwards all is drawn where it was before.</summary>
    public void Blit(Texture picture, TargetTexture target, Material? material, int pass)
    {
        if (!HasContext)
            return;
        DrawAim before = Aim;
        SetTarget(target, null);
        Globals.Set(source, picture);
        DrawFullScreen(material != null ? material : MaterialOf("Hidden/Copy"), pass);
        Globals.Set(source, (Texture?)null);
        SetAim(before);
    }

    /// <summary>Covers the target with one pass of a material.</summary>
    public void DrawFullScreen(Material material, int pass)
    {
        DrawAim before = Aim;
        SetCamera(Matrix4.Identity, Matrix4.Identity, default);
        DrawMesh(FullScreen, Matrix4.Identity, material, pass);
        SetCamera(before.View, before.Projection, before.Position);
    }

    public void DrawMesh(Mesh mesh, in Matrix4 place, Material material, int pass)
    {
        if ((uint)pass >= (uint)material.Shader.Passes.Length)
            throw new ArgumentOutOfRangeException(nameof(pass), pass, $"The shader \"{material.Shader.Name}\" has {material.Shader.Passes.Length} passes.");
        if (mesh.Geometry is { } geometry)
            Draw(geometry, 0, mesh.Triangles.Length, material, material.Shader.Passes[pass], new() { Place = place });
    }

    public double SecondsSince(double time) => clocks.Now - time;

    public void CaptureLater(string path) => captures.Add(path);

    /// <summary>Before the first camera draws.</summary>
    public void BeginPicture()
    {
        if (Card is not { } card)
            return;
        card.DeleteDropped();
        Targets.Trim();
        if (surface != null && (surface.Width != screen.Width || surface.Height != screen.Height))
        {
            surface.Remove();
            surface = null;
        }

        SetTarget(Surface, Surface.Depth);
        card.Clear(Color.Black, depth: true);
    }

    /// <summary>The picture is complete.</summary>
    public void EndPicture()
    {
        foreach (string path in captures)
        {
            try
            {
                File.WriteAllBytes(path, Surface.ToPng());
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Log.Error($"The picture can't be saved: {e.Message}");
            }
        }

        captures.Clear();
        Aim = default;
        if (Card is not { } card)
            return;
        Show?.Invoke(Surface);
        DrawCalls = card.DrawCalls;
        card.DrawCalls = 0;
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

    public static bool IsMirrored(in Matrix4 place)
    {
        Vector3 x = new(place[0, 0], place[1, 0], place[2, 0]), y = new(place[0, 1], place[1, 1], place[2, 1]), z = new(place[0, 2], place[1, 2], place[2, 2]);
        return Vector3.Dot(Vector3.Cross(x, y), z) < 0;
    }
}
