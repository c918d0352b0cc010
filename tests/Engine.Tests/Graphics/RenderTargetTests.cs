/*
 * Checks how render targets are sized, cleared, pooled and passed between handles.
 * TargetTexture.Rent and GiveBack use the pool directly, while a TargetHandle takes its texture
 * from there in Ensure and returns it in Release. The tests tell reuse by object identity, by
 * counting live textures or by measuring allocations.
 */
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using static Engine.Tests.Graphics.Content;

namespace Engine.Tests.Graphics;

public sealed class RenderTargetTests
{
    /// <summary>
    /// The longer side is limited to 8192 and the other shrinks with it, but never below 1:
    /// int.MaxValue by 2 becomes 8192 by 1.
    /// </summary>
    [Theory]
    [InlineData(8192, 100, 8192, 100)]
    [InlineData(1000, 16384, 500, 8192)]
    [InlineData(int.MaxValue, 2, 8192, 1)]
    public void Oversized_targets_are_scaled_down_and_still_pooled(int width, int height, int expectedWidth, int expectedHeight)
    {
        using var host = new HeadlessHost();
        TargetTexture target = TargetTexture.Rent(width, height);
        Assert.Equal((expectedWidth, expectedHeight), (target.Width, target.Height));
        TargetTexture.GiveBack(target);
        // The same oversized request must find the target again, although the target has the
        // reduced size.
        Assert.Same(target, TargetTexture.Rent(width, height));
    }

    [Theory]
    [InlineData(PixelFormat.Rgba8, 0)]
    [InlineData(PixelFormat.R32Float, 0)]
    [InlineData(PixelFormat.ShadowDepth, 1)]
    public void A_new_target_is_cleared_on_the_GPU_also_in_the_middle_of_a_draw(PixelFormat format, float cleared)
    {
        using var host = new HeadlessHost(new() { Width = 2, Height = 2 }, drawing: true);
        // Clearing through an array would take 512 * 512 * 4 bytes, over a million, so the limit
        // rules that out.
        Assert.InRange(Allocations.Of(() => new TargetTexture(512, 512, 16, format).Create(), warmUp: 1), 0, 10_000);

        var result = new TargetTexture(1, 1);
        result.Write([Green]);
        // The source has not been created yet, so its creation and clearing happen during this
        // draw.
        Drawing.Blit(new TargetTexture(4, 4, 16, format), result);
        Assert.Equal((cleared, 0), (result.Sample(0, 0).R, result.Sample(0, 0).B));
        // Green also has no red and no blue, so the check above would pass for a cleared value of
        // 0 even if nothing had been drawn.
        Assert.NotEqual(Green, result.Read()[0]);
    }

    [Fact]
    public void Resizing_the_window_does_not_pile_up_pooled_targets_of_old_sizes()
    {
        using var host = new HeadlessHost(new() { Width = 2, Height = 2 }, drawing: true);
        TargetHandle screenSized = TargetHandle.Named("_ScreenSized");
        List<TargetTexture> made = [];
        for (int width = 3; width < 23; width++)
        {
            host.Resize(width, 2);
            host.Step();
            screenSized.Ensure(new() { Width = width, Height = 2 });
            made.Add(screenSized.Texture!);
        }

        // The list keeps all 20 references, so the count relies on a destroyed texture comparing
        // equal to null.
        Assert.InRange(made.Count(texture => texture != null), 1, 3);
    }

    [Fact]
    public void Renting_a_pooled_target_allocates_nothing_even_after_a_garbage_collection()
    {
        using var host = new HeadlessHost();
        // The warm-up run fills the pool. The measured run must then find its target there,
        // although a collection comes first.
        Assert.Equal(0, Allocations.Of(warmUp: 1, action: static () =>
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
            TargetTexture.GiveBack(TargetTexture.Rent(4, 4));
        }));
    }

    [Fact]
    public void A_handle_takes_its_texture_from_the_pool_and_never_pools_a_wrapped_one()
    {
        using var host = new HeadlessHost();
        var info = new TextureInfo { Width = 4, Height = 4, Filter = Filter.Point };
        TargetHandle first = TargetHandle.Named("_First"), second = TargetHandle.Named("_Second");
        first.Ensure(info);
        TargetTexture texture = first.Texture!;
        first.Release();
        // Released before the second handle asks, so a wrapped texture that got into the pool
        // could be handed out there.
        TargetHandle.Wrap(new(4, 4)).Release();

        // Only the filter differs, which must not prevent reuse; the pooled texture takes on the
        // new filter instead.
        Assert.True(second.Ensure(info with { Filter = Filter.Linear }));
        Assert.Same(texture, second.Texture);
        Assert.Equal(Filter.Linear, texture.Filter);
    }
}
