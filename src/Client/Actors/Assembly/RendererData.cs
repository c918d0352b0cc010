using Engine.Graphics;
using Engine.Rendering;

namespace QUON.Resource;

/// <summary>The renderers of one part slot. Material values go through property blocks, so shared materials stay untouched.</summary>
public class RendererData(Renderer[]? renders)
{
    /// <summary>Renderers with this tag keep their layer when the model's layer changes.</summary>
    internal const string KeepLayerTag = "SetLayerFilter";

    /// <summary>Scratch block for every write.</summary>
    public static readonly PropertyBlock propertyBlock = new();

    public Renderer[]? mRenders = renders;

    /// <summary>Judged by the first renderer only; true when that one is missing or disabled.</summary>
    public bool IsVisible => mRenders is not [var first, ..] || first == null || !first.Enabled || first.IsVisible;

    public virtual void SetMaterialInt(int nameId, int value) =>
        ForEachDrawn((nameId, value), static (renderer, property) =>
        {
            renderer.ReadBlock(propertyBlock);
            propertyBlock.Set(property.nameId, property.value);
            renderer.WriteBlock(propertyBlock);
        });

    public virtual void SetMaterialFloat(int nameId, float value) =>
        ForEachDrawn((nameId, value), static (renderer, property) => WriteFloat(renderer, property.nameId, property.value));

    /// <summary>Sprites and lines take the color as their own, whatever the property.</summary>
    public virtual void SetMaterialColor(int nameId, Color value) =>
        ForEachDrawn((nameId, value), static (renderer, property) =>
        {
            if (renderer is DrawnSprite sprite)
                sprite.Color = property.value;
            else if (renderer is DrawnLine line)
                (line.StartColor, line.EndColor) = (property.value, property.value);
            else
                WriteColor(renderer, property.nameId, property.value);
        });

    public void SetSortingLayer(int sortingLayer) => ForEachDrawn(sortingLayer, static (renderer, order) => renderer.Order = order);

    /// <summary>Skips renderers tagged "SetLayerFilter".</summary>
    public void SetRendersLayer(int layer) => SetLayer(mRenders, layer);

    internal static void SetLayer(ReadOnlySpan<Renderer> renderers, int layer)
    {
        foreach (Renderer renderer in renderers)
        {
            if (FollowsModelLayer(renderer))
                renderer.SceneObject.Layer = layer;
        }
    }

    internal static bool FollowsModelLayer(Renderer renderer) => renderer != null && renderer.SceneObject.Tag != KeepLayerTag;

    internal static void WriteFloat(Renderer renderer, int nameId, float value)
    {
        renderer.ReadBlock(propertyBlock);
        propertyBlock.Set(nameId, value);
        renderer.WriteBlock(propertyBlock);
    }

    internal static void WriteColor(Renderer renderer, int nameId, Color value)
    {
        renderer.ReadBlock(propertyBlock);
        propertyBlock.Set(nameId, value);
        renderer.WriteBlock(propertyBlock);
    }

    /// <summary>Like <see cref="SetMaterialColor"/>, but leaves the own colors of sprites and lines alone.</summary>
    internal void SetBlockColor(int nameId, Color value) =>
        ForEachDrawn((nameId, value), static (renderer, property) => WriteColor(renderer, property.nameId, property.value));

    // The state is passed in so that callers need no closure: tweens come through here every frame.
    private void ForEachDrawn<TState>(TState state, Action<Renderer, TState> apply)
    {
        foreach (Renderer renderer in mRenders.AsSpan())
        {
            if (renderer != null && renderer.SharedMaterial != null)
                apply(renderer, state);
        }
    }
}
