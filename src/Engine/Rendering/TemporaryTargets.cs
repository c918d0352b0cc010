using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>The temporary render targets that commands rent by id. A released one stays bound to its shader property with its last content.</summary>
internal sealed class TemporaryTargets(RenderLists lists, GraphicsState graphics)
{
    private readonly Dictionary<int, Entry> entries = [];

    public void Rent(int id, in TextureInfo info)
    {
        if (!entries.TryGetValue(id, out Entry? entry))
            entries.Add(id, entry = new());

        if (entry.Texture == null || entry.Info != info)
        {
            TargetTexture.GiveBack(entry.Texture);
            entry.Texture = info.Rent();
            entry.Info = info;
        }

        entry.IsHeld = true;
        graphics.Globals.Set(id, entry.Texture);
    }

    public void GiveBack(int id)
    {
        if (entries.TryGetValue(id, out Entry? entry))
            entry.IsHeld = false;
    }

    /// <summary>Releases what the camera has rented.</summary>
    public void EndCamera()
    {
        foreach (Entry entry in entries.Values)
            entry.IsHeld = false;
    }

    /// <summary>Returns the textures of all released ids to the pool, so that an unloaded pipeline leaves no memory and no image behind.</summary>
    public void DropReleased()
    {
        foreach (var (id, entry) in entries)
        {
            if (entry.IsHeld)
                continue;
            if (ReferenceEquals(graphics.Globals.GetTexture(id), entry.Texture))
                graphics.Globals.Set(id, (Texture?)null);
            TargetTexture.GiveBack(entry.Texture);
            entries.Remove(id);
        }
    }

    /// <summary>Resolves a colour and a depth target. When the depth is unset, the colour target's own depth buffer is used.</summary>
    public (TargetTexture? Color, TargetTexture? Depth) Resolve(Target color, Target depth)
    {
        TargetTexture? colorTexture = Find(color);
        if (!depth.IsUnset)
            return (colorTexture, Find(depth)?.Depth);
        if (color.IsCamera && lists.CurrentRenderer is { } cameraRenderer)
            return (colorTexture, cameraRenderer.Depth);
        return (colorTexture, colorTexture?.Depth);
    }

    /// <summary>Resolves a target to its texture; null when there is none. An id that isn't rented also logs an error.</summary>
    public TargetTexture? Find(Target target)
    {
        if (target.IsCamera)
            return lists.CurrentRenderer?.Color ?? graphics.Surface;
        if (target.IsCameraDepth)
            return lists.CurrentRenderer?.Depth ?? graphics.Surface.Depth;
        if (target.Texture is { } texture)
            return texture.OrNull();
        if (target.Number <= 0)
            return null;
        if (entries.TryGetValue(target.Number, out Entry? entry) && entry.IsHeld)
            return entry.Texture;
        Log.Error($"No texture is rented under the number {target.Number}.");
        return null;
    }

    private sealed class Entry
    {
        public TextureInfo Info;
        public TargetTexture? Texture;
        public bool IsHeld;
    }
}
