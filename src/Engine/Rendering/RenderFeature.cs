namespace Engine.Rendering;

/// <summary>Adds passes to the pictures of cameras.</summary>
public abstract class RenderFeature
{
    /// <summary>Whether it adds its passes; true at first.</summary>
    public bool Enabled
    {
        get;
        set
        {
            bool wasEnabled = field;
            field = value;
            if (wasEnabled && !value)
                OnDisabled();
        }
    } = true;

    /// <summary>Once after loading, when its values are in place.</summary>
    protected virtual void Create() { }
    /// <summary>Adds the passes for a camera that is about to draw.</summary>
    protected virtual void Collect(PassList passes, FrameData frame) { }
    /// <summary>Called when <see cref="Enabled"/> turns false, to withdraw global shader values that would keep its effect visible.</summary>
    protected virtual void OnDisabled() { }
    /// <summary>Once when its pipeline is unloaded.</summary>
    protected virtual void Dispose() { }

    internal void Begin() => Create();

    internal void CollectPasses(PassList passes, FrameData frame) => Collect(passes, frame);

    internal void End() => Dispose();
}
