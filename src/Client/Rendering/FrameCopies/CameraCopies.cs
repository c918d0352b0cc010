using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

/// <summary>A camera's command list, with the camera-sized textures that it copies into and the global names under which it publishes them.</summary>
internal sealed class CameraCopies(Camera camera, string name) : IDisposable
{
    private readonly List<TargetTexture> textures = [];
    private readonly List<int> published = [];
    private Int2 size;
    private CameraMoment? attachedAt;

    public CommandList Commands { get; } = new(name);

    /// <summary>Whether the camera's size has changed since the textures were created, as it does with the window's.</summary>
    public bool IsOutdated => attachedAt != null && camera != null && textures.Count > 0 && size != CameraSize;

    private Int2 CameraSize => new(Math.Max(1, camera.PixelWidth), Math.Max(1, camera.PixelHeight));

    public TargetTexture NewColor(string textureName) => NewTexture(textureName, 0, PixelFormat.Rgba8, Filter.Linear);

    // Depth uses point filtering: interpolating across an edge gives a depth at which no surface exists.
    public TargetTexture NewDepthBuffer(string textureName) => NewTexture(textureName, 24, PixelFormat.Depth24, Filter.Point);

    public TargetTexture NewDepthImage(string textureName, PixelFormat format) => NewTexture(textureName, 0, format, Filter.Point);

    public void Publish(string globalName, TargetTexture texture)
    {
        published.Add(Shader.Property(globalName));
        Commands.SetGlobal(published[^1], texture);
    }

    public void Attach(CameraMoment moment)
    {
        camera.AddCommands(moment, Commands);
        attachedAt = moment;
    }

    /// <summary>Stops copying and withdraws the globals, so that shaders don't go on reading the last frame.</summary>
    public void Detach()
    {
        if (attachedAt is not { } moment)
            return;
        attachedAt = null;
        camera.RemoveCommands(moment, Commands);
        foreach (int id in published)
            Shader.SetGlobal(id, (Texture?)null);
    }

    public void Dispose()
    {
        Detach();
        Commands.Dispose();
        foreach (TargetTexture texture in textures)
            EngineObject.DestroyNow(texture);
    }

    private TargetTexture NewTexture(string textureName, int depthBits, PixelFormat format, Filter filter)
    {
        size = CameraSize;
        textures.Add(new(size.X, size.Y, depthBits, format) { Name = textureName, Filter = filter });
        return textures[^1];
    }
}
