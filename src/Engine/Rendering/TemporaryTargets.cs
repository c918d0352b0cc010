using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>
/// The temporary render targets that commands rent by id. A released one stays bound to its shader property with its last content.
/// A camera that renders inside another gets textures of its own for the ids that the outer camera holds.
/// </summary>
internal sealed class TemporaryTargets(RenderLists lists, GraphicsState graphics)
{
    private readonly Dictionary<int, Entry> entries = [];
    private readonly Stack<Entry> unused = [];
    private bool shouldDropReleased;

    private int Level => lists.CurrentRenderer?.Level ?? 0;

    public void Rent(int id, in TextureInfo info)
    {
        if (!entries.TryGetValue(id, out Entry? entry) || (entry.IsHeld && entry.Level < Level))
        {
            Entry? outer = entry;
            entries[id] = entry = unused.TryPop(out Entry? kept) ? kept : new();
            entry.Outer = outer;
        }

        if (entry.Texture == null || entry.Info != info)
        {
            TargetTexture.GiveBack(entry.Texture);
            entry.Texture = info.Rent();
            entry.Info = info;
        }

        (entry.IsHeld, entry.Level) = (true, Level);
        graphics.Globals.Set(id, entry.Texture);
    }

    public void GiveBack(int id)
    {
        if (entries.TryGetValue(id, out Entry? entry) && entry.Level == Level)
            entry.IsHeld = false;
    }

    /// <summary>Releases what a camera of this nesting level has rented, and gives the outer camera its textures back.</summary>
    public void EndCamera(int level)
    {
        foreach (var (id, entry) in entries)
        {
            if (entry.Level < level)
                continue;
            entry.IsHeld = false;
            if (entry.Outer is not { } outer)
                continue;
            TargetTexture.GiveBack(entry.Texture);
            (entry.Texture, entry.Outer) = (null, null);
            unused.Push(entry);
            entries[id] = outer;
        }

        if (shouldDropReleased && lists.CurrentRenderer == null)
            DropReleased();
    }

    /// <summary>
    /// Returns the textures of all released ids to the pool, so that an unloaded pipeline leaves no memory and no image behind.
    /// While a camera renders, that waits for its end.
    /// </summary>
    public void DropReleased()
    {
        shouldDropReleased = lists.CurrentRenderer != null;
        if (shouldDropReleased)
            return;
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

        /// <summary>The nesting level of the camera that rented it last.</summary>
        public int Level;

        /// <summary>What an outer camera holds under the same id.</summary>
        public Entry? Outer;
    }
}
