using Engine.Application;

namespace Engine.Rendering;

/// <summary>Extends a <see cref="Pipeline"/> by adding render passes to each camera.</summary>
public abstract class RenderFeature
{
    /// <summary>Whether the feature adds its passes; true by default.</summary>
    public bool Enabled
    {
        get;
        set
        {
            bool wasEnabled = field;
            field = value;
            if (wasEnabled && !value)
                Callbacks.Run(OnDisabled);
        }
    } = true;

    /// <summary>Called once after loading, when the stored fields have been set.</summary>
    protected virtual void Create() { }
    /// <summary>Called before each camera renders, to add the feature's passes. Exceptions are logged.</summary>
    protected virtual void Collect(PassList passes, FrameData frame) { }
    /// <summary>
    /// Called when <see cref="Enabled"/> turns false, and when a pipeline of the same name is loaded over the feature's own, to withdraw global
    /// shader values that would keep its effect visible. Passes that are still due then don't run. Exceptions are logged.
    /// </summary>
    protected virtual void OnDisabled() { }
    /// <summary>Called once when the pipeline is unloaded.</summary>
    protected virtual void Dispose() { }

    /// <summary>The pipeline that the feature belongs to; null while it is being loaded.</summary>
    internal Pipeline? Pipeline { get; private set; }

    /// <summary>Whether the feature's passes may run.</summary>
    internal bool IsRunning => Enabled && Pipeline is { IsRemoved: false, IsCovered: false };

    internal void Begin(Pipeline pipeline)
    {
        Pipeline = pipeline;
        Create();
    }

    internal void Withdraw()
    {
        if (Enabled)
            Callbacks.Run(OnDisabled);
    }

    internal void CollectPasses(PassList passes, FrameData frame) => Collect(passes, frame);

    internal void End() => Dispose();
}
