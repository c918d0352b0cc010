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
    public void A_texture_stays_until_the_next_one_has_come()
    {
        using var pictures = new GameTextures(("a", 10, 10), ("b", 20, 20), ("c", 30, 30), ("default_icon", 40, 40));
        using HeadlessHost host = pictures.Start();
        UITexture image = Image<UITexture>();
        var reader = image.SceneObject.Add<MeshReader>();
        image.SceneObject.Active = false;
        image.SetTextureEx("a", setNative: true, isGray: true);
        host.Step(frames: 5);
        Assert.Null(image.Texture);
        image.SceneObject.Active = true;
        host.Step();
        Assert.Equal(0, reader.Corners);
        host.WaitUntil(() => image.Texture != null);
        host.Step();
        Assert.Equal((10, 10, 4), (image.Texture!.Width, image.Rectangle.Rect.Width, reader.Corners));
        Assert.Same(UIShaderEffect.GetGrayMat(), image.Material);

        // "b" is no longer wanted when it comes.
        image.SetTexture("b", false);
        image.SetTexture("c", false);
        Assert.Equal(10, image.Texture.Width);
        host.WaitUntil(() => image.Texture.Width != 10);
        host.Step(frames: 10);
        Assert.Equal(30, image.Texture.Width);

        image.SetTexture("missing", false);
        host.WaitUntil(() => image.Texture.Width == 40);
        Assert.Equal("default_icon", image.mTexName);
        image.SetTexture(null, false);
        host.Step();
        Assert.Equal(0, reader.Corners);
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
    public void Pictures_come_from_web_addresses_too()
    {
        using var pictures = new GameTextures(("a", 10, 10));
        using HeadlessHost host = pictures.Start();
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
    public void Pictures_of_the_atlas_are_asked_for_and_given_back_in_pairs()
    {
        using var pictures = new GameTextures(("a", 64, 64), ("b", 32, 32));
        using HeadlessHost host = pictures.Start();
        DynamicRawImage image = Image<DynamicRawImage>(), other = Image<DynamicRawImage>();
        Dictionary<string, GetImageData> held = DynamicAtlasManager.GetInstance().GetDynamicAtlas(DynamicAtlasGroup.Size_2048).GetGetter();
        int shown = 0;
        image.BindCallBack(() => shown++);
        image.SetNative(true);
        image.SetIcon("a", false, false);
        other.SetIcon("a", false, false);
        Assert.Equal((0, -1), (shown, image.GetAtlasIndex()));
        host.WaitUntil(() => shown == 1);
        Assert.Equal((63, 0), (image.Rectangle.Rect.Width, image.GetAtlasIndex()));
        Assert.Same(image.GetAtlasTexture(), image.MainTexture);
        Assert.Same(image.Material, other.Material);

        // The gray copy is drawn from the same texture, which is there.
        Assert.Equal(2, held["a"].refCount);
        image.SetGray(true);
        Assert.Equal((2, 1, 1), (shown, held["a"].refCount, held["#a"].refCount));

        // What fails leaves the last picture on the screen, and is given back too.
        Rect before = image.Uv;
        image.SetIcon("missing", false, false);
        Assert.True(held.ContainsKey("#a") && image.Uv == before);
        image.SetIcon("b", false, true);
        Assert.Equal(["a", "b"], held.Keys.Order());

        image.SceneObject.Active = false;
        Assert.Equal(["a"], held.Keys);
        image.SceneObject.Active = true;
        Assert.Equal((1, 3), (held["b"].refCount, shown));
        EngineObject.DestroyNow(image.SceneObject);
        other.SetIcon(null, false, false);
        Assert.Empty(held);
    }

    [Fact]
    public void Sprites_of_an_atlas_come_with_it()
    {
        using var pictures = new GameTextures();
        using (new HeadlessHost())
        {
            foreach (string atlas in (string[])["tools", "fruits"])
            {
                pictures.Packages.Add($"Main/Assets/BrennAssets/UIAtlas/{atlas}.png", GameTextures.Png(32, 16));
                pictures.Packages.Add($"Main/Assets/BrennAssets/UIAtlas/{atlas}.sprites",
                    $$"""{ "texture": "@Assets/BrennAssets/UIAtlas/{{atlas}}.png", "sprites": { "shared": [0, 0, 16, 16, 0.5, 0.5], "{{atlas}}1": [16, 0, 8, 8, 0.5, 0.5] } }""");
            }
        }

        using HeadlessHost host = pictures.Start();
        UIAtlasImage image = Image<UIAtlasImage>();
        var reader = image.SceneObject.Add<MeshReader>();
        image.setNative = true;
        image.SetAtlasSprite("tools", "tools1");
        image.SetAtlasSprite("tools", "shared");
        host.Step();
        Assert.Equal(0, reader.Corners);
        host.WaitUntil(() => image.Sprite != null);
        Assert.Equal(("shared", 16), (image.Sprite!.Name, image.Rectangle.Rect.Width));
        image.SetAtlasSprite("tools", "tools1");
        Assert.Equal("tools1", image.Sprite!.Name);

        // The atlas that a template names was never asked for, so it is not given back either.
        var authored = new SceneObject("authored").Add<UIAtlasImage_SpriteRender>();
        authored.mDynamicAtlasName = "tools";
        EngineObject.DestroyNow(authored.SceneObject);
        for (int i = 0; i < 3; i++)
        {
            host.Step(0.3f);
            AssetResPoolManager.Instance.OnUpdate(0);
        }

        Assert.True(EngineObject.IsAlive(image.Sprite.Texture));

        var map = DataObject.Create<AtlasSpriteMapData>();
        SpriteSheet tools = Load("tools"), fruits = Load("fruits");
        map.InitData([tools, fruits]);
        Assert.Equal("tools: shared tools1; fruits: fruits1", string.Join("; ", map.AtlasSpriteDataList.Select(a => $"{a.atlasName}: {string.Join(' ', a.spriteList)}")));
        map.Init();
        image.SetSprite("fruits1");
        Assert.Equal("tools1", image.Sprite.Name);
        host.WaitUntil(() => image.Sprite.Name == "fruits1");
        image.SetSprite("unknown");
        Assert.Null(image.Sprite);
        map.AtlasSpriteDataList[1].spriteList.Add("shared");
        Assert.Throws<ArgumentException>(map.Init);
        Assert.Equal("tools", AtlasSpriteMapData.GetAtlasName("shared"));

        var drawn = new SceneObject("sprite").Add<DrawnSprite>();
        drawn.SceneObject.Add<UIAtlasImage_SpriteRender>().SetAtlasSprite("fruits", "shared");
        host.WaitUntil(() => drawn.Sprite != null);
        Assert.Same(fruits.Find("shared"), drawn.Sprite);

        var frames = image.SceneObject.Add<FrameAnimForImage>();
        (frames.image, frames.spriteAtlas, frames.spriteNames) = (image, tools, ["shared", "tools1", "shared", "tools1"]);
        frames.PlayInternal(0.27f);
        Assert.Equal("shared", image.Sprite!.Name);
        frames.isLoop = false;
        frames.PlayInternal(1);
        Assert.Equal("tools1", image.Sprite.Name);

        static SpriteSheet Load(string name) => AssetsManager.LoadAssetSync(name, ResourceType.UIAtlas)!.GetAsset<SpriteSheet>()!;
    }

    [Fact]
    public void A_whole_texture_in_the_scene()
    {
        using var pictures = new GameTextures(("a", 10, 20), ("b", 30, 20));
        using HeadlessHost host = pictures.Start();
        var drawn = new SceneObject("picture").Add<DrawnSprite>();
        var picture = drawn.SceneObject.Add<DynamicSpriteRenderer>();
        (picture.m_SpriteRender, picture.AnchorBottom) = (drawn, true);
        picture.SetIcon("a", syn: true);
        Assert.Equal((new Rect(0, 0, 10, 20), new Vector2(0.5f, 0)), (drawn.Sprite!.Texels, drawn.Sprite.Pivot));
        picture.SetIcon("b", syn: false);
        Assert.Equal(10, drawn.Sprite.Texels.Width);
        host.WaitUntil(() => drawn.Sprite.Texels.Width == 30);
        picture.SetIcon("a", syn: false);
        picture.SetIcon("b", syn: false);
        host.Step(frames: 10);
        // Asked for twice, it is held twice: one of them may go.
        picture.SetIcon("a", syn: false);
        Assert.Equal(30, drawn.Sprite!.Texels.Width);
        picture.SetIcon("b", syn: false);
        picture.Clear();
        Assert.Null(drawn.Sprite);
        host.WaitUntil(() => ResourceCore.GetInstance().MainPackage.GetAssetSystemImpl()!.AssetRequests.Count == 0);
    }

    private static T Image<T>() where T : UiGraphic
    {
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        return new SceneObject("image", canvas.Transform).Add<T>();
    }

    private sealed class MeshReader : StageBehaviour, IMeshEffect
    {
        public int Corners { get; private set; }

        public void AdjustMesh(VertexBuffer buffer) => Corners = buffer.Count;
    }
}
