using System.Runtime.InteropServices;
using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>The base class of components that cameras draw.</summary>
public abstract class Renderer : Component
{
    // Content may set either field; the array wins when it isn't empty.
    private Material? sharedMaterial;
    private Material[] sharedMaterials = [];
    private Material[]? ownMaterials;
    private PropertyBlock? block;

    private protected Renderer() { }

    /// <summary>The first material. Changes to it affect every renderer that shares it.</summary>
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

    /// <summary>The shared materials; each one draws the whole mesh. The array is copied on get and set.</summary>
    public Material[] SharedMaterials
    {
        get => sharedMaterials.Length > 0 ? [.. sharedMaterials] : sharedMaterial is null ? [] : [sharedMaterial];
        set
        {
            ArgumentNullException.ThrowIfNull(value);
            ownMaterials = null;
            sharedMaterial = null;
            // Pools set the same ones again and again.
            if (!value.AsSpan().SequenceEqual(sharedMaterials, null))
                sharedMaterials = [.. value];
        }
    }

    /// <summary>This renderer's private copy of its first material, created on first access; null without a material.</summary>
    public Material? OwnMaterial => OwnMaterials is [var first, ..] ? first : null;

    /// <summary>This renderer's private copies of its materials, created on first access. Assigning a shared material discards them.</summary>
    public Material[] OwnMaterials => ownMaterials ??= CopyMaterials();

    /// <summary>The world-space bounding box.</summary>
    public Box Bounds => WorldBounds ?? new(Transform.Position, default);

    /// <summary>Whether the renderer was inside a camera's frustum in this frame or the previous one.</summary>
    public bool IsVisible => Module<Clocks>.Current.Frame - DrawnInFrame <= 1;

    /// <summary>
    /// The sort order among transparent objects: higher values are drawn on top. Those of one order are sorted by their distance, so give fire and smoke
    /// from one place, or the glow and core of a trail, different ones, or they flicker.
    /// </summary>
    public int Order { get; set; }

    /// <summary>False leaves it out of "ShadowCaster" draws. Planar and per-character shadows have their own passes and ignore it.</summary>
    public bool CastsShadows { get; set; } = true;

    /// <summary>A bit mask that passes select by, through <see cref="DrawFilter.RenderingLayers"/>.</summary>
    public uint RenderingLayers { get; set; } = 1;

    /// <summary>Copies this renderer's property overrides into a block, replacing its content.</summary>
    public void ReadBlock(PropertyBlock into)
    {
        ArgumentNullException.ThrowIfNull(into);
        if (block == null)
            into.Clear();
        else
            into.Values.CopyFrom(block.Values);
    }

    /// <summary>Replaces this renderer's property overrides with a copy of the block; null removes them.</summary>
    public void WriteBlock(PropertyBlock? block)
    {
        if (block != null)
            (this.block ??= new()).Values.CopyFrom(block.Values);
        else
            this.block?.Clear();
    }

    /// <summary>The last frame in which the renderer passed a camera's culling.</summary>
    internal int DrawnInFrame { get; set; } = int.MinValue / 2;

    internal PropertyBlock? Block => block;

    internal virtual int MaterialCount => ownMaterials?.Length ?? Math.Max(sharedMaterials.Length, 1);

    internal virtual Material? MaterialAt(int i) => ownMaterials != null ? ownMaterials[i] : sharedMaterials.Length > 0 ? sharedMaterials[i] : sharedMaterial;

    /// <summary>The local bounding box; null when there is nothing to draw.</summary>
    private protected virtual Box? LocalBounds => null;

    /// <summary>The matrix that transforms <see cref="LocalBounds"/> to world space.</summary>
    private protected virtual Matrix4 BoundsMatrix => Transform.LocalToWorld;

    /// <summary>The world-space bounding box; null when there is nothing to draw.</summary>
    private protected virtual Box? WorldBounds => LocalBounds?.Transformed(BoundsMatrix);

    /// <summary>Builds the draw item for a camera, leaving its material unset. False when there is nothing to draw.</summary>
    internal virtual bool TryGetDrawItem(in CameraView view, out DrawItem item)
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
        Box box = Box.Around(CollectionsMarshal.AsSpan(points));
        // The centre must not depend on the width, even by a rounding error: a beam's glow and core would flicker.
        return new(box.Center, box.Extents + new Vector3(width / 2));
    }

    /// <summary>Copies the materials in use, including the default material of a renderer that has none assigned.</summary>
    private Material[] CopyMaterials()
    {
        if (MaterialCount == 1 && MaterialAt(0) is null)
            return [];
        var copies = new Material[MaterialCount];
        for (int i = 0; i < copies.Length; i++)
            copies[i] = MaterialAt(i).OrNull() is { } material ? new(material) : null!;
        return copies;
    }
}
