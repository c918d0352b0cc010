using Engine.Application;
using Engine.Assets;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using Engine.Tests.Web;
using Engine.Tweening;
using Engine.Ui;
using QUON.Common;
using QUON.Common.IconAtlas;
using QUON.Resource;

namespace Client.Tests.Ui;

/// <summary>Rows of lists come from pools: each owner must see what the first one saw.</summary>
public sealed class PooledWidgetTests
{
    private const int Frames = 10;

    [Fact]
    public void Animations_play_from_the_start_for_each_owner()
    {
        using var host = new HeadlessHost();
        var row = new SceneObject("row") { Active = false };
        var widget = Part<TweenPosition>(row);
        var part = Part<TweenerPositionX>(row);
        var grouped = Part<TweenPosition>(row);
        (widget.to, part.to, grouped.to) = (new(Frames, 0, 0), Frames, new(Frames, 0, 0));
        var group = row.Add<UIPlayTween>();
        (group.playMode, group.resetIfEnabled) = (UIPlayTween.EPlayMode.EnableAutoPlay, false);
        group.tweenData = [new UITweenData { tweenTarget = grouped.SceneObject, tweenList = [grouped] }];
        var book = Part<FrameAnimForImage>(row);
        book.spriteNames = [.. Enumerable.Range(0, Frames).Select(i => $"{i}")];
        (book.image, book.spriteAtlas) = (book.SceneObject.Add<SpriteImage>(), Sheets.Make("book", 4, book.spriteNames));
        (book.frameRate, book.isLoop) = (Frames, false);
        Part<TypeWriterText>(row).typeString = new string('x', Frames);

        SceneObjectPool pool = ObjectPoolManager.instance.CreatePool(row)!;
        for (int life = 0; life < 3; life++)
        {
            SceneObject rented = pool.NextAvailableObject()!;
            host.Step(0.1f, Frames / 2);
            Assert.All(Shown(rented), shown => Assert.InRange(shown, 3, 6));
            host.Step(0.1f, Frames);
            Assert.All(Shown(rented), shown => Assert.InRange(shown, Frames - 1, Frames));

            TweenPosition tween = rented.GetBelow<TweenPosition>()!;
            tween.PlayReverse();
            tween.Stop2Begin();
            tween.ResetDeltaTime(0, time: 100);
            TweenerBase.RePlay(rented.GetBelow<TweenerPositionX>(), forward: false);
            rented.GetBelow<UIPlayTween>()!.PlayReverse(reset: false);
            host.Step(0.1f, 3);
            pool.ReturnObjectToPool(rented);
            host.Step(0.1f);
        }

        static float[] Shown(SceneObject row) =>
        [
            .. row.GetAllBelow<TweenPosition>(inactive: true).Select(tween => tween.Transform.LocalPosition.X),
            row.GetBelow<TweenerPositionX>()!.Transform.LocalPosition.X,
            int.Parse(row.GetBelow<SpriteImage>()!.Sprite!.Name),
            row.GetBelow<TypeWriterText>()!.Text.Length,
        ];
    }

    [Fact]
    public void Pictures_are_those_of_the_template_for_each_owner()
    {
        using var textures = new GameTextures(("own", 10, 10), ("other", 20, 20));
        using (new HeadlessHost())
        {
            textures.Packages.Add("Main/Assets/BrennAssets/UIAtlas/tools.png", GameTextures.Png(32, 16));
            textures.Packages.Add("Main/Assets/BrennAssets/UIAtlas/tools.sprites", """
                { "texture": "@Assets/BrennAssets/UIAtlas/tools.png", "sprites": { "own": [0, 0, 16, 16, 0.5, 0.5], "other": [16, 0, 8, 8, 0.5, 0.5] } }
                """);
        }

        using HeadlessHost host = textures.Start();
        byte[] picture = GameTextures.Png(10, 10);
        using var server = new SmallServer(_ => SmallServer.Reply("200 OK", picture));
        var icons = new RenderTextureAtlas(300, 300, Engine.Graphics.PixelFormat.Rgba8, 140, 140, 2,
            (path, callback) => AssetResPoolManager.Instance.RentAsset(ResourceType.Texture, path, callback));
        UIIcon.loadRenderTextureAtlas = _ => icons;
        var row = new SceneObject("row") { Active = false };
        Part<UITexture>(row).mTexName = "own";
        var sprite = Part<UIAtlasImage>(row);
        (sprite.mDynamicAtlasName, sprite.mSpriteName) = ("tools", "own");
        var marker = Part<DrawnSprite>(row).SceneObject.Add<UIAtlasImage_SpriteRender>();
        (marker.mDynamicAtlasName, marker.mSpriteName) = ("tools", "own");
        Part<UINetTexture>(row).textureUrl = server.Address + "/own.png";
        Part<TextureImage>(row).SceneObject.Add<UIIcon>();

        SceneObjectPool pool = ObjectPoolManager.instance.CreatePool(row)!;
        for (int life = 0; life < 3; life++)
        {
            SceneObject rented = pool.NextAvailableObject()!;
            UITexture texture = rented.GetBelow<UITexture>()!;
            UIAtlasImage image = rented.GetBelow<UIAtlasImage>()!;
            UINetTexture net = rented.GetBelow<UINetTexture>()!;
            DrawnSprite drawn = rented.GetBelow<DrawnSprite>()!;
            UIIcon icon = rented.GetBelow<UIIcon>()!;
            host.WaitUntil(() => texture.Texture != null && image.Sprite != null && drawn.Sprite != null && net.Texture != null);
            Assert.Equal((10, "own", "own", 10, false),
                (texture.Texture!.Width, image.Sprite!.Name, drawn.Sprite!.Name, net.Texture!.Width, icon.GetRawImage()!.Enabled));

            texture.SetTexture("other", syn: true);
            image.SetAtlasSprite("tools", "other");
            drawn.SceneObject.Get<UIAtlasImage_SpriteRender>()!.SetSprite("other");
            icon.SetIcon("other", isGray: false);
            Assert.True(icon.GetRawImage()!.Enabled);
            host.Step();
            pool.ReturnObjectToPool(rented);
            host.Step();
        }
    }

    [Fact]
    public void What_an_owner_leaves_running_does_not_reach_the_next()
    {
        using var host = new HeadlessHost();
        ExTabGroup home = new SceneObject("home").Add<ExTabGroup>(), panel = new SceneObject("panel").Add<ExTabGroup>();
        var row = new SceneObject("row") { Active = false };
        Part<ExTab>(row).m_Group = home;
        Part<UIButtonScale>(row);
        Part<ScrollText>(row);
        SceneObjectPool pool = ObjectPoolManager.instance.CreatePool(row)!;
        SceneObject rented = pool.NextAvailableObject()!;
        host.Step();
        ExTab tab = rented.GetBelow<ExTab>()!;
        UIButtonScale button = rented.GetBelow<UIButtonScale>()!;
        tab.group = panel;
        rented.GetBelow<ScrollText>()!.BeginMove(initialRight: true, delay: 1, speed: 10, loop: true, onComplete: null, key: null);
        Tween.Scale(rented.Transform, new(3), 1);
        rented.KeepAcrossScenes();
        EngineObject.Destroy(tab.SceneObject, 1);
        host.Step(0.1f, 2);
        pool.ReturnObjectToPool(rented);
        panel.SetTabClick(0);
        home.SetTabClick(0);
        Assert.Same(rented, pool.NextAvailableObject());
        host.Step(0.1f, 20);
        Assert.Equal((Vector3.One, false, false), (rented.Transform.LocalScale, rented.GetBelow<ScrollText>()!.enableMove, tab.isOn));

        // What the row itself has set up still works.
        home.SetTabClick(0);
        Assert.True(tab.isOn);
        button.PointerPressed(null!);
        host.Step(0.1f, 3);
        Assert.Equal(button.pressed, button.Transform.LocalScale.X);

        rented.Transform.SetParent(null, keepWorld: false);
        string file = Path.Combine(Folders.Temporary, "next.bundle");
        Bundle.Write(file, [("next.scene", "[]"u8.ToArray())]);
        Bundle.Open(file);
        Scenes.Load("next");
        host.WaitUntil(() => Scenes.Current == "next");
        Assert.True(rented == null);
    }

    private static T Part<T>(SceneObject row) where T : Component => new SceneObject(typeof(T).Name, row.Transform).Add<T>();
}
