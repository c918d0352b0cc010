using Engine.Application;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using Engine.Tests.Web;
using Engine.Ui;
using QUON.Common;
using QUON.Common.IconAtlas;
using QUON.Resource;
using varn;

namespace Client.Tests.Ui;

/// <summary>Shows, hides, clones and destroys widgets at random: each ends up with what was asked for last, and everything rented is given back.</summary>
public sealed class RandomWidgetTests : IDisposable
{
    private const int Steps = 150, MaxWidgets = 12;

    private static readonly string[] textureNames = ["t10", "t20", "t30"];

    private readonly GameTextures textures = new(("t10", 10, 10), ("t20", 20, 20), ("t30", 30, 30), ("default_icon", 40, 40));
    private readonly SmallServer server;
    private readonly Kind[] kinds;
    private readonly List<Widget> widgets = [];
    private Random random = null!;
    private RenderTextureAtlas icons = null!;
    private Transform panel = null!;
    private int depth;

    public RandomWidgetTests()
    {
        byte[] w50, w60;
        using (new HeadlessHost())
            (w50, w60) = (GameTextures.Png(50, 50), GameTextures.Png(60, 60));
        server = new SmallServer(request =>
            request.StartsWith("GET /50") ? SmallServer.Reply("200 OK", w50) : request.StartsWith("GET /60") ? SmallServer.Reply("200 OK", w60)
            : SmallServer.Reply("404 Not Found"));
        foreach (string atlas in (string[])["tools", "fruits"])
        {
            textures.Packages.Add($"Main/Assets/BrennAssets/UIAtlas/{atlas}.png", w50);
            textures.Packages.Add($"Main/Assets/BrennAssets/UIAtlas/{atlas}.sprites", $$"""
                { "texture": "@Assets/BrennAssets/UIAtlas/{{atlas}}.png", "sprites": { "{{atlas}}1": [0, 0, 16, 16, 0.5, 0.5], "{{atlas}}2": [16, 0, 8, 8, 0.5, 0.5] } }
                """);
        }

        (string?, string?)[] sprites = [("tools 1", "tools1"), ("tools 2", "tools2"), ("fruits 1", "fruits1"), ("tools 3", null), ("missing 1", null), (null, null)];
        (string?, string?)[] files = [("t10", "10"), ("t20", "20"), ("t30", "30")];
        (string?, string?)[] urls = [($"{server.Address}/50.png", "50"), ($"{server.Address}/60.png", "60")];
        kinds =
        [
            Kind.Of<UITexture>([.. files, .. urls, ("missing", "40"), ($"{server.Address}/gone.png", "40"), (null, null)],
                (image, name) => image.SetTexture(name, random.Next(2) == 0), image => Width(image.Texture)),
            Kind.Of<UINetTexture>([.. urls, ($"{server.Address}/gone.png", null), (null, null)],
                (image, url) => image.SetUrl(url ?? ""), image => Width(image.Texture)),
            Kind.Of<UIAtlasImage>(sprites, (image, name) => image.SetAtlasSprite(Atlas(name), Sprite(name)), image => NameOf(image.Sprite)),
            Kind.Of<UIAtlasImage_SpriteRender>(sprites, (marker, name) => marker.SetAtlasSprite(Atlas(name), Sprite(name)),
                marker => NameOf(marker.SceneObject.Get<DrawnSprite>()!.Sprite), obj => obj.Add<DrawnSprite>()),
            Kind.Of<DynamicSpriteRenderer>([.. files, (null, null)], (renderer, name) => renderer.SetIcon(name, random.Next(2) == 0),
                renderer => Width(renderer.m_SpriteRender!.Sprite?.Texture),
                obj => obj.Add<DynamicSpriteRenderer>().m_SpriteRender = obj.Add<DrawnSprite>()),
            Kind.Of<DynamicRawImage>([.. files, (null, null)], SetIcon, image => Width(image)),
            Kind.Of<UIIcon>([.. files, (null, null)], (icon, name) => icon.SetIcon(name, isGray: false), Width, obj => obj.Add<TextureImage>()) with { IsCloned = false },
        ];
    }

    public void Dispose()
    {
        server.Dispose();
        textures.Dispose();
    }

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Widgets_show_what_was_asked_for_last_and_give_back_what_they_rented(int seed)
    {
        random = new Random(seed);
        using HeadlessHost host = textures.Start();
        icons = new RenderTextureAtlas(512, 512, PixelFormat.Rgba8, 100, 100, 2, LoadIcon);
        UIIcon.loadRenderTextureAtlas = _ => icons;
        var canvas = new SceneObject("canvas").Add<Canvas>();
        panel = new SceneObject("panel", canvas.Transform).Transform;
        for (int i = 0; i < Steps; i++)
        {
            Call(canvas.Transform);
            if (random.Next(3) == 0)
                host.Step(random.Next(4) == 0 ? 0.3f : 0.01f, random.Next(1, 4));
            AssetResPoolManager.Instance.OnUpdate(0);
        }

        depth = 1;
        panel.SceneObject.Active = true;
        foreach (Widget widget in widgets)
            widget.Object.Active = true;
        bool isSettled = host.StepUntil(
            () =>
            {
                host.Step(0.1f);
                return widgets.TrueForAll(widget => widget.Kind.Shown(widget.Object) == widget.Expected);
            },
            Waiting.Timeout);
        Assert.True(isSettled, string.Join('\n', widgets.Select(widget => widget.ToString())));
        host.Step(0.5f, 20);
        Assert.All(widgets, widget => Assert.Equal(widget.Expected, widget.Kind.Shown(widget.Object)));

        foreach (Widget widget in widgets)
            EngineObject.DestroyNow(widget.Object);
        var requests = ResourceCore.GetInstance().MainPackage.GetAssetSystemImpl()!.AssetRequests;
        host.Step(0.5f, 20);
        host.WaitUntil(() =>
        {
            host.Step(0.3f);
            AssetResPoolManager.Instance.OnUpdate(0);
            return requests.Count == 0;
        });
        Assert.Empty(DynamicAtlasManager.GetInstance().GetDynamicAtlas(DynamicAtlasGroup.Size_2048).GetGetter());
        Assert.Empty(NetImageDownloaderManager.instance.GetLoaderMap());
        Assert.All(textureNames, name => Assert.False(icons.ReleaseIcon(name, isGray: false)));
        Assert.DoesNotContain(host.Entries, entry => entry.Kind == LogKind.Exception && entry.Text != "FormatException: on purpose");
    }

    private static string? Width(Texture? texture) => texture == null ? null : $"{texture.Width}";

    private static string? Width(DynamicRawImage image) =>
        image.GetAtlasIndex() is >= 0 and var page && ReferenceEquals(image.Material.MainTexture, image.GetAtlasTexture()) && page == 0
            ? $"{MathF.Round(image.Uv.Width * 2048) + 1}" : null;

    private string? Width(UIIcon icon)
    {
        if (icon.GetRawImage() is not { Enabled: true } image)
            return null;
        return Array.Find(textureNames, name =>
        {
            icons.GetIcon(name, null, isGray: false, out _, out Rect uv);
            icons.ReleaseIcon(name, isGray: false);
            return uv == image.Uv;
        })?[1..];
    }

    private static string? NameOf(Sprite? sprite) => sprite == null ? null : sprite.Name;

    private static string? Atlas(string? name) => name?.Split(' ')[0];

    private static string? Sprite(string? name) => name?.Replace(" ", "");

    private void LoadIcon(string path, AssetResData.AssetCallBack callback)
    {
        AssetResPoolManager.Instance.RentAsset(ResourceType.Texture, path, callback, random.Next(2) == 0);
        if (random.Next(3) == 0)
            throw new FormatException("on purpose");
    }

    private void SetIcon(DynamicRawImage image, string? name)
    {
        if (random.Next(2) == 0)
        {
            image.BindCallBack(() =>
            {
                if (depth++ == 0)
                    Call(image.Transform.Parent!);
                depth--;
                if (random.Next(3) == 0 && depth == 0)
                    throw new FormatException("on purpose");
            });
        }

        image.SetIcon(name, isGray: false, random.Next(2) == 0);
    }

    private void Call(Transform canvas)
    {
        Widget? widget = widgets.Count == 0 ? null : widgets[random.Next(widgets.Count)];
        switch (random.Next(14))
        {
            case 12:
                panel.SceneObject.Active = !panel.SceneObject.Active;
                break;
            case 13 when widget != null:
                widget.Object.Transform.SetParent(random.Next(2) == 0 ? panel : panel.Parent, keepWorld: false);
                break;
            case 0 or 1 when widgets.Count < MaxWidgets:
                Kind kind = kinds[random.Next(kinds.Length)];
                var made = new SceneObject(kind.Name, canvas) { Active = random.Next(2) == 0 };
                kind.Add(made);
                widgets.Add(new Widget(kind, made));
                break;
            case 2 when widget != null && widgets.Count < MaxWidgets:
                SceneObject copy = EngineObject.Clone(widget.Object, canvas);
                widgets.Add(widget.Kind.IsCloned ? new(widget.Kind, copy) { Asked = widget.Asked, Expected = widget.Expected } : new(widget.Kind, copy));
                break;
            case 3 when widget != null:
                widgets.Remove(widget);
                if (random.Next(2) == 0)
                    EngineObject.DestroyNow(widget.Object);
                else
                    EngineObject.Destroy(widget.Object);
                break;
            case 4 or 5 or 6 when widget != null:
                widget.Object.Active = !widget.Object.Active;
                break;
            case > 6 when widget != null:
                (widget.Asked, widget.Expected) = widget.Kind.Contents[random.Next(widget.Kind.Contents.Length)];
                widget.Kind.Ask(widget.Object, widget.Asked);
                break;
        }
    }

    /// <summary>A kind of widget. Each content is what it is asked for with what it shows then.</summary>
    private sealed record Kind(
        string Name, (string? Asked, string? Shown)[] Contents, Action<SceneObject> Add, Action<SceneObject, string?> Ask, Func<SceneObject, string?> Shown)
    {
        /// <summary>Whether a clone shows what its original was asked for.</summary>
        public bool IsCloned { get; init; } = true;

        public static Kind Of<T>((string?, string?)[] contents, Action<T, string?> ask, Func<T, string?> shown, Action<SceneObject>? prepare = null)
            where T : Component =>
            new(typeof(T).Name, contents, obj =>
            {
                prepare?.Invoke(obj);
                ObjectCommon.GetOrAddComponent<T>(obj);
            }, (obj, name) => ask(obj.Get<T>()!, name), obj => shown(obj.Get<T>()!));
    }

    private sealed record Widget(Kind Kind, SceneObject Object)
    {
        public string? Asked { get; set; }

        public string? Expected { get; set; }

        public override string ToString() => $"{Kind.Name}: asked for {Asked ?? "nothing"}, shows {Kind.Shown(Object) ?? "nothing"}";
    }
}
