using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using Engine.Tests.Web;
using Engine.Ui;
using QUON.Common;
using QUON.Resource;
using varn;

namespace Client.Tests.Ui;

public sealed class ImageTests
{
    [Fact]
    public void UITexture_keeps_the_previous_texture_until_the_next_has_loaded()
    {
        using var textures = new GameTextures(("a", 10, 10), ("b", 20, 20), ("c", 30, 30), ("default_icon", 40, 40));
        using HeadlessHost host = textures.Start();
        UITexture image = Image<UITexture>();
        var reader = image.SceneObject.Add<MeshReader>();
        image.SceneObject.Active = false;
        image.SetTextureEx("a", setNative: true, isGray: true);
        host.Step(frames: 5);
        Assert.Null(image.Texture);
        image.SceneObject.Active = true;
        host.Step();
        Assert.Equal(0, reader.VertexCount);
        host.WaitUntil(() => image.Texture != null);
        host.Step();
        Assert.Equal((10, 10, 4), (image.Texture!.Width, image.Rectangle.Rect.Width, reader.VertexCount));
        Assert.Same(UIShaderEffect.GetGrayMat(), image.Material);

        // "b" is superseded before it has loaded.
        image.SetTexture("b", syn: false);
        image.SetTexture("c", syn: false);
        Assert.Equal(10, image.Texture.Width);
        host.WaitUntil(() => image.Texture.Width != 10);
        host.Step(frames: 10);
        Assert.Equal(30, image.Texture.Width);

        image.SetTexture("missing", syn: false);
        host.WaitUntil(() => image.Texture.Width == 40);
        Assert.Equal("default_icon", image.mTexName);
        image.SetTexture(null, syn: false);
        host.Step();
        Assert.Equal(0, reader.VertexCount);
        image.SetTexture("a", syn: true);
        Assert.Equal(10, image.Texture.Width);

        EngineObject.DestroyNow(image.SceneObject);
        for (int i = 0; i < 5; i++)
        {
            host.Step(0.3f);
            AssetResPoolManager.Instance.OnUpdate(0);
        }

        host.Step();
        Assert.Empty(ResourceCore.GetInstance().MainPackage.GetAssetSystemImpl()!.AssetRequests);
    }

    [Fact]
    public void UITexture_loads_URLs_and_ignores_a_superseded_download()
    {
        using var textures = new GameTextures(("a", 10, 10));
        using HeadlessHost host = textures.Start();
        byte[] slow = GameTextures.Png(20, 20), quick = GameTextures.Png(30, 30);
        using var release = new ManualResetEventSlim();
        using var slowServer = new SmallServer(_ =>
        {
            release.Wait();
            return SmallServer.Reply("200 OK", slow);
        });
        using var quickServer = new SmallServer(_ => SmallServer.Reply("200 OK", quick));
        UITexture image = Image<UITexture>();
        image.SetTexture("a", syn: true);
        image.SetTexture(slowServer.Address + "/slow.png", syn: false);
        image.SetTexture(quickServer.Address + "/quick.png", syn: false);
        Assert.Equal(10, image.Texture!.Width);
        host.WaitUntil(() => image.Texture.Width == 30);
        release.Set();
        NetImageDownloader late = NetImageDownloaderManager.instance.GetLoaderMap()[slowServer.Address + "/slow.png"];
        host.WaitUntil(() => late.texture != null);
        Assert.Equal((30, 0), (image.Texture.Width, late.GetRef()));
        EngineObject.DestroyNow(image.SceneObject);
        Assert.All(NetImageDownloaderManager.instance.GetLoaderMap().Values, loader => Assert.Equal(0, loader.GetRef()));
    }

    [Fact]
    public void DynamicRawImage_releases_every_image_that_it_retains()
    {
        using var textures = new GameTextures(("a", 64, 64), ("b", 32, 32));
        using HeadlessHost host = textures.Start();
        DynamicRawImage image = Image<DynamicRawImage>(), other = Image<DynamicRawImage>();
        Dictionary<string, GetImageData> held = DynamicAtlasManager.GetInstance().GetDynamicAtlas(DynamicAtlasGroup.Size_2048).GetGetter();
        int shown = 0;
        image.BindCallBack(() => shown++);
        image.SetNative(true);
        image.SetIcon("a", isGray: false, syn: false);
        other.SetIcon("a", isGray: false, syn: false);
        Assert.Equal((0, -1), (shown, image.GetAtlasIndex()));
        host.WaitUntil(() => shown == 1);
        Assert.Equal((63, 0), (image.Rectangle.Rect.Width, image.GetAtlasIndex()));
        Assert.Same(image.GetAtlasTexture(), image.MainTexture);
        Assert.Same(image.Material, other.Material);

        // The gray copy is drawn immediately, from the texture that is already loaded.
        Assert.Equal(2, held["a"].refCount);
        image.SetGray(true);
        Assert.Equal((2, 1, 1), (shown, held["a"].refCount, held["#a"].refCount));

        // A failed load leaves the previous image on screen, and is released by the next change.
        Rect before = image.Uv;
        image.SetIcon("missing", isGray: false, syn: false);
        Assert.True(held.ContainsKey("#a") && image.Uv == before);
        image.SetIcon("b", isGray: false, syn: true);
        Assert.Equal(["a", "b"], held.Keys.Order());

        image.SceneObject.Active = false;
        Assert.Equal(["a"], held.Keys);
        image.SceneObject.Active = true;
        Assert.Equal((1, 3), (held["b"].refCount, shown));
        EngineObject.DestroyNow(image.SceneObject);
        other.SetIcon(null, isGray: false, syn: false);
        Assert.Empty(held);
    }

    [Fact]
    public void An_atlas_image_shows_the_latest_sprite_once_the_atlas_has_loaded()
    {
        using GameTextures textures = WithAtlases();
        using HeadlessHost host = textures.Start();
        UIAtlasImage image = Image<UIAtlasImage>();
        var reader = image.SceneObject.Add<MeshReader>();
        image.setNative = true;
        image.SetAtlasSprite("tools", "tools1");
        image.SetAtlasSprite("tools", "shared");
        host.Step();
        Assert.Equal(0, reader.VertexCount);
        host.WaitUntil(() => image.Sprite != null);
        Assert.Equal(("shared", 16), (image.Sprite!.Name, image.Rectangle.Rect.Width));
        image.SetAtlasSprite("tools", "tools1");
        Assert.Equal("tools1", image.Sprite!.Name);
    }

    [Fact]
    public void A_sprite_renderer_does_not_recycle_an_atlas_that_it_never_rented()
    {
        using GameTextures textures = WithAtlases();
        using HeadlessHost host = textures.Start();
        UIAtlasImage image = LoadedImage(host, "tools", "tools1");

        // As if the name came from a template.
        var authored = new SceneObject("authored").Add<UIAtlasImage_SpriteRender>();
        authored.mDynamicAtlasName = "tools";
        EngineObject.DestroyNow(authored.SceneObject);
        for (int i = 0; i < 3; i++)
        {
            host.Step(0.3f);
            AssetResPoolManager.Instance.OnUpdate(0);
        }

        Assert.True(EngineObject.IsAlive(image.Sprite!.Texture));
    }

    [Fact]
    public void The_sprite_map_finds_the_first_atlas_with_a_sprite_and_rejects_duplicates()
    {
        using GameTextures textures = WithAtlases();
        using HeadlessHost host = textures.Start();
        UIAtlasImage image = LoadedImage(host, "tools", "tools1");
        var map = DataObject.Create<AtlasSpriteMapData>();
        map.InitData([LoadAtlas("tools"), LoadAtlas("fruits")]);
        Assert.Equal("tools: shared tools1; fruits: fruits1",
            string.Join("; ", map.AtlasSpriteDataList.Select(a => $"{a.atlasName}: {string.Join(' ', a.spriteList)}")));
        map.Init();
        image.SetSprite("fruits1");
        Assert.Equal("tools1", image.Sprite!.Name);
        host.WaitUntil(() => image.Sprite.Name == "fruits1");
        image.SetSprite("unknown");
        Assert.Null(image.Sprite);
        map.AtlasSpriteDataList[1].spriteList.Add("shared");
        Assert.Throws<ArgumentException>(map.Init);
        Assert.Equal("tools", AtlasSpriteMapData.GetAtlasName("shared"));
    }

    [Fact]
    public void A_sprite_renderer_shows_a_sprite_of_the_named_atlas()
    {
        using GameTextures textures = WithAtlases();
        using HeadlessHost host = textures.Start();
        var drawn = new SceneObject("sprite").Add<DrawnSprite>();
        drawn.SceneObject.Add<UIAtlasImage_SpriteRender>().SetAtlasSprite("fruits", "shared");
        host.WaitUntil(() => drawn.Sprite != null);
        Assert.Same(LoadAtlas("fruits").Find("shared"), drawn.Sprite);
    }

    [Fact]
    public void A_copied_marker_shows_another_sprite_of_its_atlas()
    {
        using GameTextures textures = WithAtlases();
        using HeadlessHost host = textures.Start();
        UIAtlasImage_SpriteRender marker = Marker();
        marker.SetAtlasSprite("tools", "tools1");
        host.WaitUntil(() => Shown(marker) == "tools1");
        UIAtlasImage_SpriteRender copy = EngineObject.Clone(marker, null);
        copy.SetAtlasSprite("tools", "shared");
        host.WaitUntil(() => Shown(copy) == "shared");
        Assert.Equal(("tools1", "shared"), (Shown(marker), Shown(copy)));

        EngineObject.DestroyNow(marker.SceneObject);
        ReleaseUnusedAssets(host);
        Assert.True(EngineObject.IsAlive(copy.m_SpriteRenderer!.Sprite!.Texture));
    }

    [Fact]
    public void A_marker_that_got_its_sprite_while_hidden_shows_it_later()
    {
        using GameTextures textures = WithAtlases();
        using HeadlessHost host = textures.Start();
        UIAtlasImage_SpriteRender marker = Marker(active: false), visible = Marker();
        marker.SetAtlasSprite("tools", "tools1");
        visible.SetAtlasSprite("tools", "shared");
        host.WaitUntil(() => Shown(visible) == "shared");
        marker.SceneObject.Active = true;
        host.WaitUntil(() => Shown(marker) != null);
        Assert.Equal("tools1", Shown(marker));
    }

    [Fact]
    public void A_marker_that_was_never_shown_gives_its_atlas_back()
    {
        using GameTextures textures = WithAtlases();
        using HeadlessHost host = textures.Start();
        var marker = new SceneObject("marker") { Active = false };
        marker.Add<UIAtlasImage_SpriteRender>().SetAtlasSprite("tools", "tools1");
        host.Step(frames: 5);
        EngineObject.DestroyNow(marker);
        ReleaseUnusedAssets(host);
        Assert.Empty(ResourceCore.GetInstance().MainPackage.GetAssetSystemImpl()!.AssetRequests);
    }

    [Fact]
    public void A_picture_with_a_dead_address_gives_way_to_the_default_icon()
    {
        const int face = 20, defaultIcon = 40;
        using var textures = new GameTextures(("face", face, face), ("default_icon", defaultIcon, defaultIcon));
        using HeadlessHost host = textures.Start();
        using var server = new SmallServer(_ => SmallServer.Reply("404 Not Found"));
        UITexture row = Image<UITexture>();
        row.SetTexture("face", syn: true);
        Assert.Equal(face, row.Texture!.Width);
        row.SetTexture(server.Address + "/gone.png", syn: false);
        host.WaitUntil(() =>
        {
            host.Step(0.1f);
            return row.Texture?.Width == defaultIcon;
        });
    }

    [Fact]
    public void A_flipbook_loops_or_stops_at_its_last_frame_until_it_is_shown_again()
    {
        using var host = new HeadlessHost();
        SpriteImage image = Image<SpriteImage>();
        var frames = image.SceneObject.Add<FrameAnimForImage>();
        frames.image = image;
        frames.spriteAtlas = Sheets.Make("frames", 8, "first", "middle", "last");
        frames.spriteNames = ["first", "middle", "middle", "last"];
        frames.PlayInternal(0.27f);
        Assert.Equal("first", image.Sprite!.Name);
        frames.isLoop = false;
        frames.PlayInternal(1);
        Assert.Equal("last", image.Sprite.Name);
        image.SceneObject.Active = false;
        image.SceneObject.Active = true;
        Assert.Equal("first", image.Sprite.Name);

        FrameAnimForImage copy = EngineObject.Clone(frames);
        copy.spriteNames = ["last"];
        host.Step();
        Assert.Equal("last", copy.image!.Sprite!.Name);
    }

    [Fact]
    public void DynamicSpriteRenderer_keeps_its_sprite_until_the_next_has_loaded_and_releases_all_requests()
    {
        using var textures = new GameTextures(("a", 10, 20), ("b", 30, 20));
        using HeadlessHost host = textures.Start();
        var drawn = new SceneObject("picture").Add<DrawnSprite>();
        var renderer = drawn.SceneObject.Add<DynamicSpriteRenderer>();
        (renderer.m_SpriteRender, renderer.AnchorBottom) = (drawn, true);
        renderer.SetIcon("a", syn: true);
        Assert.Equal((new Rect(0, 0, 10, 20), new Vector2(0.5f, 0)), (drawn.Sprite!.Texels, drawn.Sprite.Pivot));
        renderer.SetIcon("b", syn: false);
        Assert.Equal(10, drawn.Sprite.Texels.Width);
        host.WaitUntil(() => drawn.Sprite.Texels.Width == 30);
        renderer.SetIcon("a", syn: false);
        renderer.SetIcon("b", syn: false);
        host.Step(frames: 10);
        // "b" is now held twice; releasing one reference must keep the sprite.
        renderer.SetIcon("a", syn: false);
        Assert.Equal(30, drawn.Sprite!.Texels.Width);
        renderer.SetIcon("b", syn: false);
        renderer.Clear();
        Assert.Null(drawn.Sprite);
        host.WaitUntil(() => ResourceCore.GetInstance().MainPackage.GetAssetSystemImpl()!.AssetRequests.Count == 0);
    }

    private static GameTextures WithAtlases()
    {
        var textures = new GameTextures();
        using (new HeadlessHost())
        {
            foreach (string atlas in (string[])["tools", "fruits"])
            {
                textures.Packages.Add($"Main/Assets/BrennAssets/UIAtlas/{atlas}.png", GameTextures.Png(32, 16));
                textures.Packages.Add($"Main/Assets/BrennAssets/UIAtlas/{atlas}.sprites", $$"""
                    { "texture": "@Assets/BrennAssets/UIAtlas/{{atlas}}.png",
                      "sprites": { "shared": [0, 0, 16, 16, 0.5, 0.5], "{{atlas}}1": [16, 0, 8, 8, 0.5, 0.5] } }
                    """);
            }
        }

        return textures;
    }

    private static UIAtlasImage_SpriteRender Marker(bool active = true)
    {
        var marker = new SceneObject("marker") { Active = active };
        marker.Add<DrawnSprite>();
        return marker.Add<UIAtlasImage_SpriteRender>();
    }

    private static string? Shown(UIAtlasImage_SpriteRender marker) => marker.SceneObject.Get<DrawnSprite>()!.Sprite?.Name;

    private static void ReleaseUnusedAssets(HeadlessHost host)
    {
        for (int i = 0; i < 10; i++)
        {
            host.Step(0.3f);
            AssetResPoolManager.Instance.OnUpdate(0);
        }
    }

    private static SpriteSheet LoadAtlas(string name) => AssetsManager.LoadAssetSync(name, ResourceType.UIAtlas)!.GetAsset<SpriteSheet>()!;

    private static UIAtlasImage LoadedImage(HeadlessHost host, string atlas, string sprite)
    {
        UIAtlasImage image = Image<UIAtlasImage>();
        image.SetAtlasSprite(atlas, sprite);
        host.WaitUntil(() => image.Sprite != null);
        return image;
    }

    private static T Image<T>() where T : UiGraphic
    {
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        return new SceneObject("image", canvas.Transform).Add<T>();
    }

    private sealed class MeshReader : StageBehaviour, IMeshEffect
    {
        public int VertexCount { get; private set; }

        public void AdjustMesh(VertexBuffer buffer) => VertexCount = buffer.Count;
    }
}
