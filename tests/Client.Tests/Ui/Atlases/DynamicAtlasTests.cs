using Engine.Graphics;
using Engine.Hosting;
using Engine.Scene;
using Engine.Ui;
using QUON.Common;
using varn;

namespace Client.Tests.Ui.Atlases;

public sealed class DynamicAtlasTests
{
    private readonly List<string> answers = [];

    [Fact]
    public void An_image_is_packed_once_and_shared_by_reference_count()
    {
        using var textures = new GameTextures(("a", 64, 64), ("b", 64, 64));
        using HeadlessHost host = textures.Start(drawing: true);
        var atlas = new DynamicAtlas(DynamicAtlasGroup.Size_256);
        Material? page = null;
        Rect place = default;
        int count = 0;
        OnCallBackMetRect first = Take, second = (material, uv) => Assert.Equal((page, place, count++), (material, uv, 1));
        atlas.SetTexture("a", isGray: false, isSyn: false, first);
        atlas.SetTexture("a", isGray: false, isSyn: false, second);
        Assert.Equal(0, count);
        host.WaitUntil(() => count == 2);
        Assert.Equal(new Rect(0.5f / 256, 0.5f / 256, 63f / 256, 63f / 256), place);
        Assert.Same(atlas.renderTexList[0], page!.MainTexture);
        Assert.Equal(2, atlas.GetGetter()["a"].refCount);

        // The gray copy gets its own rectangle. The path may carry a file extension.
        atlas.SetTexture("a", isGray: true, isSyn: false, (_, _) => count++);
        atlas.SetTexture("b.png", isGray: false, isSyn: false, (_, _) => count++);
        host.WaitUntil(() => count == 4);
        Color32[] pixels = atlas.renderTexList[0].Read();
        Assert.Equal([GameTextures.BottomLeft, GameTextures.BottomRight, GameTextures.TopLeft, GameTextures.TopRight],
            Corners(pixels, atlas.GetGetter()["a"]));
        Assert.All(Corners(pixels, atlas.GetGetter()["#a"]), color => Assert.True(color.R == color.G && color.G == color.B));
        Assert.Equal(default, pixels[200 * 256 + 200]);

        // A released image keeps its rectangle until the space is needed.
        atlas.RemoveImage("a", isGray: false, first);
        Assert.Equal(1, atlas.GetGetter()["a"].refCount);
        atlas.RemoveImage("a", isGray: false, second);
        Assert.False(atlas.GetGetter().ContainsKey("a"));
        count = 0;
        atlas.SetTexture("a", isGray: false, isSyn: false, first);
        Assert.Equal((1, 0.5f / 256), (count, place.X));

        void Take(Material? material, Rect uv) => (page, place, count) = (material, uv, count + 1);
    }

    [Fact]
    public void A_released_image_is_loaded_again_after_an_update_which_may_have_changed_it()
    {
        using var textures = new GameTextures(("a", 64, 64));
        using HeadlessHost host = textures.Start(drawing: true);
        var atlas = new DynamicAtlas(DynamicAtlasGroup.Size_256);
        OnCallBackMetRect callback = (_, _) => answers.Add("a");
        atlas.SetTexture("a", isGray: false, isSyn: true, callback);
        atlas.RemoveImage("a", isGray: false, callback);
        ResourceCore.GetInstance().MainPackage.ForceUnloadAllAssets();
        atlas.SetTexture("a", isGray: false, isSyn: false, callback);
        Assert.Single(answers);
        host.WaitUntil(() => answers.Count == 2);
    }

    [Fact]
    public void A_full_page_is_repacked_before_another_is_added()
    {
        using var textures = new GameTextures([.. Enumerable.Range(0, 6).Select(i => ($"p{i}", 120, 120))]);
        using HeadlessHost host = textures.Start(drawing: true);
        var atlas = new DynamicAtlas(DynamicAtlasGroup.Size_256);
        OnCallBackMetRect[] callbacks =
            [.. Enumerable.Range(0, 6).Select<int, OnCallBackMetRect>(i => (material, _) => answers.Add(material == null ? $"-{i}" : $"{i}"))];
        for (int i = 0; i < 4; i++)
            atlas.SetTexture($"p{i}", isGray: false, isSyn: true, callbacks[i]);
        Assert.Equal(["0", "1", "2", "3"], answers);
        atlas.RemoveImage("p1", isGray: false, callbacks[1]);

        answers.Clear();
        atlas.SetTexture("p4", isGray: false, isSyn: true, callbacks[4]);
        Assert.Equal(["-0", "-2", "-3", "4"], answers);
        host.WaitUntil(() => answers.Count == 7);
        Assert.Equal(["0", "2", "3"], answers[4..].Order());
        Assert.Single(atlas.renderTexList);
        Assert.Equal(GameTextures.TopLeft, Corners(atlas.renderTexList[0].Read(), atlas.GetGetter()["p3"])[2]);

        atlas.SetTexture("p5", isGray: false, isSyn: true, callbacks[5]);
        Assert.Equal((2, 1), (atlas.renderTexList.Count, atlas.GetGetter()["p5"].texIndex));
        for (int i = 0; i < 6; i++)
            atlas.RemoveImage($"p{i}", isGray: false, callbacks[i]);
        Assert.Empty(atlas.GetGetter());
    }

    [Fact]
    public void Images_on_one_page_share_a_draw_call_and_do_not_allocate_when_idle()
    {
        using var textures = new GameTextures([.. Enumerable.Range(0, 10).Select(i => ($"p{i}", 64, 64))]);
        using HeadlessHost host = textures.Start(drawing: true);
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        var images = new List<DynamicRawImage>();
        for (int i = 0; i < 100; i++)
        {
            var image = new SceneObject("image", canvas.Transform).Add<DynamicRawImage>();
            image.Rectangle.AnchoredPosition = new(i * 3, i);
            image.SetIcon($"p{i % 10}", i % 20 == 0, syn: false);
            images.Add(image);
        }

        host.WaitUntil(() => images.TrueForAll(image => image.GetAtlasIndex() == 0));
        host.Step();
        Assert.Equal(1, host.DrawCalls);
        Assert.Equal(0, Allocations.Of(() => host.Step(), 10));
    }

    [Fact]
    public void Missing_oversized_and_damaged_images_call_back_with_a_null_material()
    {
        using var textures = new GameTextures(("wide", 300, 8));
        textures.Packages.Add("Main/Assets/BrennAssets/Texture/broken.png", "no picture");
        using HeadlessHost host = textures.Start();
        var atlas = new DynamicAtlas(DynamicAtlasGroup.Size_256);
        OnCallBackMetRect callback = (material, uv) => answers.Add($"{material == null} {uv.Width}");
        atlas.SetTexture("", isGray: false, isSyn: false, callback);
        atlas.SetTexture("missing", isGray: false, isSyn: true, callback);
        Assert.Equal(2, answers.Count);
        atlas.SetTexture("wide", isGray: false, isSyn: true, callback);
        Assert.Equal("can't get rectangle !!!!!!!!!", host.Entries[^1].Text);
        Assert.Single(atlas.renderTexList);
        atlas.SetTexture("broken", isGray: false, isSyn: false, callback);
        host.WaitUntil(() => answers.Count == 4);
        Assert.All(answers, answer => Assert.Equal("True 0", answer));

        // Failed requests are reference counted too, and an extra release is harmless.
        atlas.SetTexture("wide", isGray: false, isSyn: true, callback);
        Assert.Equal(2, atlas.GetGetter()["wide"].refCount);
        atlas.RemoveImage("wide", isGray: false, callback);
        atlas.RemoveImage("wide", isGray: false, callback);
        atlas.RemoveImage("wide", isGray: false, callback);
        Assert.False(atlas.GetGetter().ContainsKey("wide"));
        Assert.DoesNotContain(host.Entries, entry => entry.Text.Contains("Release Error"));
    }

    /// <summary>Samples the image just inside its corners: bottom left, bottom right, top left, top right.</summary>
    private static Color32[] Corners(Color32[] page, GetImageData image)
    {
        IntegerRectangle r = image.rectangle!;
        return [At(r.x + 5, r.y + 5), At(r.right - 5, r.y + 5), At(r.x + 5, r.bottom - 5), At(r.right - 5, r.bottom - 5)];

        Color32 At(int x, int y) => page[y * 256 + x];
    }
}
