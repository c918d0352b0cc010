namespace Engine.Graphics;

/// <summary>The render target, viewport and camera that draw calls use.</summary>
internal readonly record struct RenderTargetState
{
    public TargetTexture? Color { get; init; }
    public TargetTexture? Depth { get; init; }

    /// <summary>The viewport in pixels.</summary>
    public IntRect Viewport { get; init; }
    public Matrix4 View { get; init; }
    public Matrix4 Projection { get; init; }
    public Vector3 Position { get; init; }
}
