using Engine.Graphics;
using Engine.Hosting;
using Engine.Scene;
using SkiaSharp;
using static Engine.Tests.Graphics.Content;

namespace Engine.Tests.Graphics;

public sealed class TextureTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Texels_read_the_same_from_CPU_memory_and_from_the_GPU(bool drawing)
    {
        using var host = new HeadlessHost(drawing: drawing);
        var texture = new Texture(2, 2);
        Assert.Equal(new Color32[4], texture.Read());
        texture.Write([Red, Green, Blue, White]);
        if (drawing)
            Drawing.Blit(texture, new TargetTexture(2, 2));
        Assert.Equal([Red, Green, Blue, White], texture.Read());
        Assert.Equal(new Color(0.5f, 0.5f, 0), texture.Sample(0.5f, 0));
        Assert.Equal(new Color(0.5f, 0.5f, 0.5f), texture.Sample(0.5f, 0.5f));
        texture.WritePart(new(1, 0, 1, 2), [1, 2, 3, 4, 5, 6, 7, 8]);
        Assert.Equal([Red, new(1, 2, 3, 4), Blue, new(5, 6, 7, 8)], texture.Read());
        Texture copy = EngineObject.Clone(texture);
        EngineObject.DestroyNow(texture);
        Assert.Equal(new Color32(1, 2, 3, 4), copy.Read()[1]);
        Assert.Throws<DestroyedException>(() => texture.Read());
    }

    [Fact]
    public void Formats_without_alpha_read_as_opaque_without_a_GPU_too()
    {
        using var host = new HeadlessHost();
        var texture = new Texture(1, 1, PixelFormat.Rgb8);
        texture.Write([new(10, 20, 30, 0)]);
        Assert.Equal(new Color32(10, 20, 30), Texture.Decode(texture.ToPng())!.Read()[0]);
    }

    [Fact]
    public void A_photo_is_upright_although_the_phone_stored_it_on_its_side()
    {
        using var host = new HeadlessHost();
        using var sensor = new SKBitmap(32, 16);
        sensor.Erase(SKColors.White, new SKRectI(0, 0, 16, 8));
        byte[] photo = sensor.Encode(SKEncodedImageFormat.Jpeg, 100).ToArray();
        const byte turnedRight = 6;
        byte[] exif = [0xFF, 0xE1, 0, 34, .. "Exif\0\0MM\0*"u8, 0, 0, 0, 8, 0, 1, 1, 0x12, 0, 3, 0, 0, 0, 1, 0, turnedRight, 0, 0, 0, 0, 0, 0];
        Texture texture = Texture.Decode([.. photo[..2], .. exif, .. photo[2..]])!;
        Assert.Equal((16, 32), (texture.Width, texture.Height));
        Assert.Equal(White, texture.Read()[^1]);
    }

    [Fact]
    public void Damaged_images_log_an_error_and_decode_to_null()
    {
        using var host = new HeadlessHost();
        byte[] whole = Texture.White.ToPng();
        byte[][] damaged = [[], [1, 2, 3], whole[..40], whole[..^30]];
        foreach (byte[] file in damaged)
            Assert.Null(Texture.Decode(file));
        Assert.Equal(damaged.Length, host.Entries.Count);

        var loading = Texture.DecodeAsync(damaged[2]);
        host.WaitUntil(() => loading.IsDone);
        Assert.Null(loading.Result);
        Assert.Equal(loading.Error, host.Entries[^1].Text);
        var good = Texture.DecodeAsync(whole);
        host.WaitUntil(() => good.IsDone);
        Assert.Equal(White, good.Result!.Read()[0]);
        Assert.Equal(damaged.Length + 1, host.Entries.Count);
    }

    [Fact]
    public void ReadBack_pads_an_area_outside_the_target_with_transparency()
    {
        using var host = new HeadlessHost(drawing: true);
        var image = new Texture(2, 2);
        image.Write([Red, Green, Blue, White]);
        var target = new TargetTexture(2, 2);
        Drawing.Blit(image, target);
        Assert.Equal([White, default, default, default], Texture.ReadBack(target, new(1, 1, 2, 2)).Read());
        Assert.Equal([default, default, default, Red], Texture.ReadBack(target, new(-1, -1, 2, 2)).Read());
        Assert.Equal([default, default], Texture.ReadBack(target, new(5, 0, 2, 1)).Read());
    }

    [Fact]
    public void Pooled_targets_are_reused_and_destroyed_when_idle()
    {
        using var host = new HeadlessHost(new() { Width = 30, Height = 20 }, drawing: true);
        TargetTexture first = TargetTexture.Rent(0, 0, 16);
        Assert.Equal((30, 20), (first.Width, first.Height));
        TargetTexture.GiveBack(first);
        TargetTexture.GiveBack(first);
        Assert.Same(first, TargetTexture.Rent(30, 20, 16));
        Assert.NotSame(first, TargetTexture.Rent(30, 20, 16));
        TargetTexture.GiveBack(first);
        host.Step(frames: 100);
        Assert.True(first == null);
    }

    [Fact]
    public void A_released_target_loses_its_content_and_can_be_created_again()
    {
        using var host = new HeadlessHost(drawing: true);
        var target = new TargetTexture(1, 1);
        Assert.False(target.IsCreated);
        Drawing.Blit(Texture.White, target);
        Assert.True(target.IsCreated);
        target.Release();
        Assert.False(target.IsCreated);
        Assert.Equal([default], target.Read());
        target.Create();
        Assert.True(target.IsCreated);
        Assert.Equal([default], target.Read());
    }

    [Fact]
    public void Capture_saves_the_finished_frame_and_logs_a_write_error()
    {
        using var host = new HeadlessHost(new() { Width = 2, Height = 1 }, drawing: true);
        string folder = Directory.CreateTempSubdirectory().FullName;
        Drawing.Capture(folder + "/shot.png");
        Drawing.Capture(folder + "/missing/shot.png");
        host.Step();
        Assert.Equal([Black, Black], Texture.Decode(File.ReadAllBytes(folder + "/shot.png"))!.Read());
        Assert.Single(host.Entries);
        Directory.Delete(folder, recursive: true);
    }
}
