namespace Engine.Rendering;

/// <summary>The passes of one picture.</summary>
public sealed class PassList
{
    internal PassList() { }

    internal List<RenderPass> Passes { get; } = [];

    /// <summary>Adds a pass; one added twice runs twice.</summary>
    public void Add(RenderPass pass)
    {
        ArgumentNullException.ThrowIfNull(pass);
        Passes.Add(pass);
    }
}
