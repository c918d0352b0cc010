/*
 * Execute copies its source into a level's result, blurs that into an intermediate target and
 * back, and takes the result as the source of the next level. Setup and SetScreenShot have to come
 * first, as they supply the materials and the image. The results stay published across frames
 * until Dispose unbinds them, while the intermediates are released after each camera.
 */
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

/// <summary>Blurs a screenshot into four levels, from half the camera's size down to a sixteenth; each level blurs the one before.</summary>
internal sealed class BlurRenderPass : RenderPass, IDisposable
{
    private const int Levels = 4;

    private readonly TargetHandle[] results = Handles("_BlurTexture_");
    private readonly TargetHandle[] intermediates = Handles("_BlurTemp_");
    private Material? blurMaterial, frostMaterial;
    private TargetHandle? screenShot;

    public BlurRenderPass()
    {
        Event = PassEvent.AfterTransparents;
        Label = "Blur Renderer Pass";
    }

    /// <summary>
    /// The values are passed as pass indices of the blur material, so their order must match its
    /// shader.
    /// </summary>
    internal enum BlurPass
    {
        BlurH,
        BlurV,
    }

    public void Setup(Material blur, Material frost)
    {
        blurMaterial = blur;
        frostMaterial = frost;
    }

    public void SetScreenShot(TargetTexture? screenshot)
    {
        screenShot?.Release();
        screenShot = screenshot != null ? TargetHandle.Wrap(screenshot) : null;
    }

    public void Dispose()
    {
        foreach (TargetHandle result in results)
        {
            // Unbind the texture before it returns to the pool, where its next user overwrites it.
            if (result.Texture != null)
                Publish(result.Id, null);
            result.Release();
        }

        SetScreenShot(null);
    }

    protected override void Execute(RenderContext context, FrameData frame)
    {
        // Without a screenshot nothing is drawn, and earlier results stay published.
        if (screenShot?.Texture == null)
            return;
        CommandList commands = CommandList.Rent(Label);
        TargetHandle source = screenShot;
        for (int level = 0; level < Levels; level++)
        {
            TargetHandle result = results[level];
            result.Ensure(LevelInfo(frame, level));
            intermediates[level].Ensure(LevelInfo(frame, level));
            // Level 0 scales the screenshot, whatever its size, to half the camera's; later levels
            // halve the result before them.
            commands.BlitUnfiltered(source, result);
            commands.Blit(result, intermediates[level], blurMaterial, (int)BlurPass.BlurH);
            commands.Blit(intermediates[level], result, blurMaterial, (int)BlurPass.BlurV);
            // This binds the texture at once, whereas the blits above are only recorded until the
            // list executes.
            Publish(result.Id, result.Texture);
            source = result;
        }

        commands.Execute();
        commands.GiveBack();
    }

    protected override void CameraCleanup(CommandList commands)
    {
        foreach (TargetHandle intermediate in intermediates)
            intermediate.Release();
    }

    private static TargetHandle[] Handles(string prefix) => [.. Enumerable.Range(0, Levels).Select(level => TargetHandle.Named(prefix + level))];

    /// <summary>
    /// A camera of 1920x1080 gives 960x540, 480x270, 240x135 and 120x67, as the shift rounds down.
    /// </summary>
    private static TextureInfo LevelInfo(FrameData frame, int level) => new()
    {
        Width = Math.Max(1, frame.CameraInfo.Width >> (level + 1)),
        Height = Math.Max(1, frame.CameraInfo.Height >> (level + 1)),
        Format = PixelFormat.Rg11B10Float,
        Wrap = Wrap.Repeat,
    };

    private void Publish(int id, Texture? texture)
    {
        Shader.SetGlobal(id, texture);
        // Without a frost material only the global is set.
        frostMaterial.OrNull()?.Set(id, texture);
    }
}
