using System.Collections;
using Engine.Graphics;
using Engine.Rendering;
using quon.engine.Utility;
using QUON.Resource;

namespace QUON.Common;

public partial class SimpleEntity
{
    private Renderer[]? renderers;
    private bool hasChangedLayers;

    /// <summary>The renderers gathered so far, without gathering them.</summary>
    internal ReadOnlySpan<Renderer> GatheredRenderers => renderers;

    /// <summary>All renderers under the model, inactive ones too, as they were at the first call. Null without a model.</summary>
    public Renderer[]? GetRenderers() => model == null ? null : renderers ??= model.GetAllBelow<Renderer>(inactive: true);

    /// <summary>Sets the layer of the current model's renderers, except those tagged "SetLayerFilter".</summary>
    public void SetLayer(int layer)
    {
        RendererData.SetLayer(GetRenderers(), layer);
        hasChangedLayers = true;
    }

    /// <summary>Moves the renderers to the layer whose shadows are drawn instanced, and turns their own shadows off.</summary>
    public void SetGPUInstanceLayer()
    {
        SetLayer(animator.GetAnimMode() == EAnimatorMode.AnimationIns ? LayerUtils.SkinInstance : LayerUtils.EntityLayer);
        foreach (Renderer renderer in GatheredRenderers)
        {
            if (RendererData.FollowsModelLayer(renderer))
                renderer.CastsShadows = false;
        }
    }

    /// <summary>Puts the renderers back on layer 0 if their layer was changed. Shadows stay as they are.</summary>
    public void RevertLayer()
    {
        if (hasChangedLayers)
            RendererData.SetLayer(GetRenderers(), 0);
        hasChangedLayers = false;
    }

    public void SetColor(string? attr, Color color)
    {
        if (string.IsNullOrEmpty(attr))
            return;
        int nameId = Shader.Property(attr);
        foreach (Renderer renderer in GetRenderers().AsSpan())
        {
            if (IsOwn(renderer))
                RendererData.WriteColor(renderer, nameId, color);
        }
    }

    public void SetFloat(string? attr, float value)
    {
        if (string.IsNullOrEmpty(attr))
            return;
        int nameId = Shader.Property(attr);
        foreach (Renderer renderer in GetRenderers().AsSpan())
        {
            if (IsOwn(renderer))
                RendererData.WriteFloat(renderer, nameId, value);
        }
    }

    public void ChangeMaterial_Color_NoHDR(string? argName, Color targetColor) => SetColor(argName, targetColor);

    /// <summary>Sets a color at an exposure of <paramref name="intensity"/> stops.</summary>
    public void ChangeMaterial_HDRColor(string? argName, Color targetColor, float intensity) =>
        SetColor(argName, new HDRColorMutator(targetColor) { Intensity = intensity }.hdrColor);

    /// <summary>
    /// A coroutine for the caller to run: fades from black through a color to white, holds it, and fades back.
    /// Like the other color sequences, it only writes to renderers that <see cref="GetRenderers"/> has gathered.
    /// </summary>
    public IEnumerator ChangeColorGradually(string property, Color middleColor, float duration, float holdTime) =>
        new ColorSequence(this, property).Glow(middleColor, duration, holdTime);

    /// <summary>A coroutine for the caller to run: a blue flash that fades out within 0.61 s.</summary>
    public IEnumerator MultDoorColorEffect(string property) => new ColorSequence(this, property).DoorFlash();

    /// <summary>A coroutine for the caller to run: a blue glow that rises and fades within 0.4 s.</summary>
    public IEnumerator SoldierBurnEffect(string property) => new ColorSequence(this, property).Burn();

    // What the model has carried may belong to someone else by now.
    private bool IsOwn(Renderer renderer) => renderer != null && renderer.Transform.IsBelow(model!.Transform);
}
