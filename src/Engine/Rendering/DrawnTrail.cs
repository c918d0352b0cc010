namespace Engine.Rendering;

/// <summary>A ribbon along the way that the object has taken.</summary>
public sealed class DrawnTrail : Renderer
{
    /// <summary>How long a point stays.</summary>
    public float Seconds { get; set; } = 5;
    /// <summary>How wide it is.</summary>
    public float Width { get; set; } = 1;

    /// <summary>Forgets the way so far.</summary>
    public void Clear() { }
}
