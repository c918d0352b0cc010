namespace Engine.Graphics;

/// <summary>Where draw calls go, and from where they are seen.</summary>
internal readonly record struct RenderTargetState
{
    public TargetTexture? Color { get; init; }
    public TargetTexture? Depth { get; init; }

    /// <summary>The part of the target that is drawn into.</summary>
    public IntRect Viewport { get; init; }
    public Matrix4 View { get; init; }
    public Matrix4 Projection { get; init; }
    public Vector3 Position { get; init; }
}
