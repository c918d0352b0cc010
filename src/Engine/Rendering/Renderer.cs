using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Something in the scene that cameras draw.</summary>
public abstract class Renderer : Component
{
    // Content may give either; the array counts when it has entries.
    private Material? sharedMaterial;
    private Material[] sharedMaterials = [];
    private Material[]? ownMaterials;
    private PropertyBlock? block;

    private protected Renderer() { }

    /// <summary>The first material, shared with all its users.</summary>
    public Material? SharedMaterial
    {
        get => sharedMaterials.Length > 0 ? sharedMaterials[0] : sharedMaterial;
        set
        {
            ownMaterials = null;
            if (sharedMaterials.Length > 0)
                sharedMaterials = [value!, .. sharedMaterials.AsSpan(1)];
            else
                sharedMaterial = value;
        }
    }

    /// <summary>All materials, shared with all their users.</summary>
    public Material[] SharedMaterials
    {
        get => sharedMaterials.Length > 0 ? [.. sharedMaterials] : sharedMaterial is null ? [] : [sharedMaterial];
        set
        {
            ArgumentNullException.ThrowIfNull(value);
            ownMaterials = null;
            sharedMaterial = null;
            sharedMaterials = [.. value];
        }
    }

    /// <summary>A copy of the first material that only this renderer uses, made at the first reading.</summary>
    public Material? OwnMaterial => OwnMaterials is [var first, ..] ? first : null;

    /// <summary>Copies of all materials that only this renderer uses, made at the first reading.</summary>
    public Material[] OwnMaterials => ownMaterials ??= CopyMaterials();

    /// <summary>The box around it in the world.</summary>
    public Box Bounds => WorldBounds ?? new(Transform.Position, default);

    /// <summary>Whether some camera drew it in the last frame.</summary>
    public bool IsVisible => Module<Clocks>.Current.Frame - DrawnInFrame <= 1;

    /// <summary>Its place among what is transparent: higher covers lower.</summary>
    public int Order { get; set; }

    /// <summary>False leaves it out of "ShadowCaster" draws. Planar and per-character shadows have their own passes and ignore it.</summary>
    public bool CastsShadows { get; set; } = true;

    /// <summary>Bits by which passes choose.</summary>
    public uint RenderingLayers { get; set; } = 1;

    /// <summary>Replaces a block's content by this renderer's values.</summary>
    public void ReadBlock(PropertyBlock into)
    {
        ArgumentNullException.ThrowIfNull(into);
        if (block == null)
            into.Clear();
        else
            into.Values.CopyFrom(block.Values);
    }

    /// <summary>Replaces this renderer's values by a copy of a block; null takes them away.</summary>
    public void WriteBlock(PropertyBlock? block)
    {
        if (block != null)
            (this.block ??= new()).Values.CopyFrom(block.Values);
        else
            this.block?.Clear();
    }

    /// <summary>The frame in which a camera last drew it.</summary>
    internal int DrawnInFrame { get; set; } = int.MinValue / 2;

    internal PropertyBlock? Block => block;

    internal virtual int MaterialCount => ownMaterials?.Length ?? Math.Max(sharedMaterials.Length, 1);

    internal virtual Material? MaterialAt(int i) => ownMaterials != null ? ownMaterials[i] : sharedMaterials.Length > 0 ? sharedMaterials[i] : sharedMaterial;

    /// <summary>The box around it in its own space; null when there is nothing to see.</summary>
    private protected virtual Box? LocalBounds => null;

    /// <summary>From that space to the world.</summary>
    private protected virtual Matrix4 BoundsPlace => Transform.LocalToWorld;

    /// <summary>Null when there is nothing to see.</summary>
    private protected virtual Box? WorldBounds => LocalBounds?.Transformed(BoundsPlace);

    /// <summary>What is drawn for a picture, without materials; false when there is nothing.</summary>
    internal virtual bool TryShape(in CameraView view, out DrawItem item)
    {
        item = default;
        return false;
    }

    internal override void SwitchedOn() => Module<RenderLists>.Current.Renderers.Add(this);

    internal override void SwitchedOff() => Module<RenderLists>.Current.Renderers.Remove(this);

    private protected static Box? Around(List<Vector3> points, float width)
    {
        if (points.Count == 0)
            return null;
        Vector3 min = points[0], max = min;
        foreach (Vector3 point in points)
            (min, max) = (Vector3.Min(min, point), Vector3.Max(max, point));
        return Box.Between(min - new Vector3(width / 2), max + new Vector3(width / 2));
    }

    /// <summary>Copies of what it is drawn with, be it shared or the usual one of its kind.</summary>
    private Material[] CopyMaterials()
    {
        if (MaterialCount == 1 && MaterialAt(0) is null)
            return [];
        var copies = new Material[MaterialCount];
        for (int i = 0; i < copies.Length; i++)
            copies[i] = MaterialAt(i) is { IsPendingDestroy: false } material ? new(material) : null!;
        return copies;
    }
}
