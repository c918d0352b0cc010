using Engine.Application;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Scene;
using Engine.Ui;
using QUON.Common;
using QUON.Common.IconAtlas;
using QUON.Resource;
using varn;

namespace Client.Tests.Ui.Atlases;

public sealed class IconAtlasTests
{
    private int loads;

    [Fact]
    public void Icons_keep_their_cells_until_the_atlas_is_full()
    {
        using var textures = new GameTextures([.. Enumerable.Range(0, 11).Select(i => ($"i{i}", 140, 140))]);
        using HeadlessHost host = textures.Start(drawing: true);
        RenderTextureAtlas atlas = Make();
        for (int i = 0; i < 9; i++)
            Assert.Equal(new Rect((2 + i % 3 * 142) / 512f, (2 + i / 3 * 142) / 512f, 140 / 512f, 140 / 512f), Get(atlas, $"i{i}"));
        Assert.Null(Get(atlas, "i9"));
        Assert.Equal(Get(atlas, "i0"), Get(atlas, "i0"));
        Assert.Equal(9, loads);
        host.WaitUntil(() => Enumerable.Range(0, 9).All(i => Pixel(atlas, 2 + i % 3 * 142 + 10, 2 + i / 3 * 142 + 10) != default));
        Assert.Equal(GameTextures.BottomLeft, Pixel(atlas, 2 + 142 + 10, 2 + 10));
        Assert.Equal(GameTextures.TopRight, Pixel(atlas, 2 + 142 + 130, 2 + 130));

        // A released icon that is requested again isn't reloaded.
        Assert.True(atlas.ReleaseIcon("i4", isGray: false));
        Assert.False(atlas.ReleaseIcon("i4", isGray: false));
        Rect former = Get(atlas, "i4")!.Value;
        Assert.Equal(9, loads);
        atlas.ReleaseIcon("i4", isGray: false);
        Assert.Equal(former, Get(atlas, "i4", gray: true));
        host.WaitUntil(() => Pixel(atlas, 2 + 142 + 10, 2 + 142 + 10) is { A: 255 } color && color.R == color.G);
        Assert.Null(Get(atlas, "i4"));

        // The icons are redrawn after the render target has lost its contents.
        var texture = (TargetTexture)atlas.GetDefaultMaterial()!.MainTexture!;
        texture.Release();
        host.Step();
        Assert.True(texture.IsCreated);
        host.WaitUntil(() => Pixel(atlas, 2 + 10, 2 + 10) == GameTextures.BottomLeft);

        // An update may have changed them.
        loads = 0;
        ResourceCore.GetInstance().MainPackage.ForceUnloadAllAssets();
        host.Step();
        Assert.Equal(9, loads);
        atlas.Dispose();
        host.Step(frames: 2);
        Assert.All(host.Entries, entry => Assert.Equal(LogKind.Info, entry.Kind));
    }

    [Fact]
    public void UIIcon_releases_only_the_icons_that_it_retained()
    {
        using var textures = new GameTextures(("a", 140, 140), ("b", 140, 140), ("c", 140, 140));
        using HeadlessHost host = textures.Start();
        RenderTextureAtlas atlas = Make(width: 300, height: 150);
        UIIcon.loadRenderTextureAtlas = group => group == "common140" ? atlas : null;
        UIIcon first = Icon(), second = Icon(), third = Icon();
        Assert.False(first.GetRawImage()!.Enabled);
        first.SetIcon("a", isGray: false);
        second.SetIcon("b", isGray: false);
        // The atlas is full: the third icon has nothing to show or to release.
        third.SetIcon("c", isGray: false);
        third.SetIcon("b", isGray: false);
        Assert.Equal((true, true), (first.GetRawImage()!.Enabled, third.GetRawImage()!.Enabled));
        third.SetIcon("c", isGray: false);
        Assert.False(third.GetRawImage()!.Enabled);
        third.SetIcon("", isGray: false);
        EngineObject.DestroyNow(third.SceneObject);
        Assert.True(atlas.ReleaseIcon("b", isGray: false));
        Assert.False(atlas.ReleaseIcon("b", isGray: false));

        first.SceneObject.Active = false;
        Assert.False(atlas.ReleaseIcon("a", isGray: false));
        first.SetIcon("b", isGray: true);
        Assert.False(atlas.ReleaseIcon("b", isGray: true));
        first.SceneObject.Active = true;
        Assert.True(first.GetRawImage()!.Enabled);
        Assert.True(atlas.ReleaseIcon("b", isGray: true));
    }

    private static UIIcon Icon()
    {
        var image = new SceneObject("icon").Add<TextureImage>();
        return image.SceneObject.Add<UIIcon>();
    }

    private static Rect? Get(RenderTextureAtlas atlas, string icon, bool gray = false)
    {
        bool has = atlas.GetIcon(icon, null, gray, out Material? material, out Rect uv);
        Assert.Equal(has, material != null);
        return has ? uv : null;
    }

    private static Color32 Pixel(RenderTextureAtlas atlas, int x, int y) => atlas.GetDefaultMaterial()!.MainTexture!.Read()[y * 512 + x];

    private RenderTextureAtlas Make(int width = 512, int height = 512) => new(width, height, PixelFormat.Rgba8, 140, 140, 2, (path, callback) =>
    {
        loads++;
        AssetResPoolManager.Instance.RentAsset(ResourceType.Texture, path, callback);
    });
}
