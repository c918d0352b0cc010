using Engine.Application;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>The textures that passes rent under a name. After its release a name goes on showing the last picture.</summary>
internal sealed class TargetNames(RenderLists lists, GraphicsState graphics)
{
    private readonly Dictionary<int, Named> names = [];

    public void Rent(int id, in TextureInfo info)
    {
        if (!names.TryGetValue(id, out Named? named))
            names[id] = named = new();
        if (named.Texture == null || named.Info != info)
        {
            TargetTexture.GiveBack(named.Texture);
            named.Texture = info.Rent();
            named.Info = info;
        }

        named.IsHeld = true;
        graphics.Globals.Set(id, named.Texture);
    }

    public void GiveBack(int id)
    {
        if (names.TryGetValue(id, out Named? named))
            named.IsHeld = false;
    }

    public void GiveBackAll()
    {
        foreach (Named named in names.Values)
            named.IsHeld = false;
    }

    /// <summary>Returns the textures of all released names to the pool, so that an unloaded pipeline leaves no memory and no image behind.</summary>
    public void DropReleased()
    {
        foreach (var (id, named) in names)
        {
            if (named.IsHeld)
                continue;
            if (ReferenceEquals(graphics.Globals.GetTexture(id), named.Texture))
                graphics.Globals.Set(id, (Texture?)null);
            TargetTexture.GiveBack(named.Texture);
            names.Remove(id);
        }
    }

    /// <summary>The textures that two targets stand for: a colour set alone brings its own depth.</summary>
    public (TargetTexture? Color, TargetTexture? Depth) Resolve(Target color, Target depth)
    {
        TargetTexture? colorTexture = Find(color);
        if (!depth.IsUnset)
            return (colorTexture, Find(depth)?.Depth);
        if (color.IsCamera && lists.Picture is { } picture)
            return (colorTexture, picture.Depth);
        return (colorTexture, colorTexture?.Depth);
    }

    /// <summary>The texture that a target stands for; null for none.</summary>
    public TargetTexture? Find(Target target)
    {
        if (target.IsCamera)
            return lists.Picture?.Color ?? graphics.Surface;
        if (target.IsCameraDepth)
            return lists.Picture?.Depth ?? graphics.Surface.Depth;
        if (target.Texture is { } texture)
            return texture != null ? texture : null;
        if (target.Number <= 0)
            return null;
        if (names.TryGetValue(target.Number, out Named? named) && named.IsHeld)
            return named.Texture;
        Log.Error($"No texture is rented under the number {target.Number}.");
        return null;
    }

    private sealed class Named
    {
        public TextureInfo Info;
        public TargetTexture? Texture;
        public bool IsHeld;
    }
}
