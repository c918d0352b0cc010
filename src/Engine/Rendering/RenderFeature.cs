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
    /// shader values that would keep its effect visible. Exceptions are logged.
    /// </summary>
    protected virtual void OnDisabled() { }
    /// <summary>Called once when the pipeline is unloaded.</summary>
    protected virtual void Dispose() { }

    internal void Begin() => Create();

    internal void Withdraw()
    {
        if (Enabled)
            Callbacks.Run(OnDisabled);
    }

    internal void CollectPasses(PassList passes, FrameData frame) => Collect(passes, frame);

    internal void End() => Dispose();
}
