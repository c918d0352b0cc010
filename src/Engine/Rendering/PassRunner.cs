using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Runs the render features' passes for one camera, ordered by their events.</summary>
internal sealed class PassRunner(CameraRenderer cameraRenderer, GraphicsState graphics)
{
    private readonly PassList list = new();
    private readonly RenderContext context = new(cameraRenderer);
    // Counts as free, so that a hook can't put it into the pool.
    private readonly CommandList commands = new("") { IsFree = true };
    private FrameData frame = null!;
    private int next;

    /// <summary>The layers whose transparent renderers the camera leaves to a pass.</summary>
    public LayerSet Reserved => list.Reserved;

    /// <summary>Collects the passes of the enabled features, sorts them and runs their camera setup.</summary>
    public void Begin(Pipeline? pipeline, FrameData frame)
    {
        this.frame = frame;
        next = 0;
        list.Clear();
        context.Reset();
        if (pipeline is null)
            return;
        for (int i = 0; i < pipeline.Features.Count; i++)
        {
            if (pipeline.Features[i].Enabled)
                Try(pipeline.Features[i], static (feature, runner) => feature.CollectPasses(runner.list, runner.frame));
        }

        Sort();
        foreach (RenderPass pass in list.Passes)
            pass.ResetTarget();
        foreach (RenderPass pass in list.Passes)
            RunCommands(pass, static (pass, commands, runner) => pass.SetUp(commands, runner.frame));
    }

    /// <summary>Runs the remaining passes whose event comes before <paramref name="end"/>.</summary>
    public void RunUpTo(PassEvent end)
    {
        for (; next < list.Passes.Count && list.Passes[next].Event < end; next++)
            Run(list.Passes[next]);
    }

    /// <summary>Runs the clean-up hooks of all passes, including those that did not run.</summary>
    public void End()
    {
        foreach (RenderPass pass in list.Passes)
            RunCommands(pass, static (pass, commands, _) => pass.CleanCamera(commands));
        foreach (RenderPass pass in list.Passes)
            RunCommands(pass, static (pass, commands, _) => pass.CleanFrame(commands));
        list.Clear();
    }

    private void Run(RenderPass pass)
    {
        graphics.Device!.BeginLabel(pass.Label);
        cameraRenderer.BindTarget();
        RunCommands(pass, static (pass, commands, runner) => pass.Prepare(commands, runner.frame.CameraInfo));
        pass.BindTarget(cameraRenderer);
        Try(pass, static (pass, runner) => pass.Run(runner.context, runner.frame));
        graphics.Device!.EndLabel();
    }

    private void RunCommands(RenderPass pass, Action<RenderPass, CommandList, PassRunner> hook)
    {
        commands.Name = pass.Label;
        try
        {
            hook(pass, commands, this);
            commands.Execute();
        }
        catch (Exception e)
        {
            Log.Exception(e, pass);
        }

        commands.Clear();
    }

    private void Try<T>(T owner, Action<T, PassRunner> hook) where T : class
    {
        try
        {
            hook(owner, this);
        }
        catch (Exception e)
        {
            Log.Exception(e, owner);
        }
    }

    /// <summary>A stable insertion sort by event.</summary>
    private void Sort()
    {
        for (int i = 1; i < list.Passes.Count; i++)
        {
            RenderPass pass = list.Passes[i];
            int index = i;
            for (; index > 0 && list.Passes[index - 1].Event > pass.Event; index--)
                list.Passes[index] = list.Passes[index - 1];
            list.Passes[index] = pass;
        }
    }
}
