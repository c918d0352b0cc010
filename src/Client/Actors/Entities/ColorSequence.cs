using System.Collections;
using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using QUON.Resource;

namespace QUON.Common;

/// <summary>The coroutines that animate one color property of a light entity.</summary>
internal sealed class ColorSequence(SimpleEntity entity, string property)
{
    private static readonly Color black = new(0, 0, 0, 1);
    private static readonly Color white = new(1, 1, 1, 1);
    private static readonly Color doorFlash = new(1.2441669f, 2.2506838f, 2.6700659f, 3.5647476f);
    private static readonly Color doorAfterglow = new(137 / 255f, 213 / 255f, 244 / 255f, 1);
    private static readonly Color burn = new(0.6007887f, 1.0985851f, 1.639295f, 2.1885874f);

    private readonly int nameId = Shader.Property(property);
    private readonly int entityId = entity.EntityId;
    private float elapsed;

    public IEnumerator Glow(Color middle, float duration, float holdTime)
    {
        float segment = duration * 0.25f;
        while (Fade(black, middle, segment))
            yield return null;
        while (Fade(middle, white, segment))
            yield return null;
        Write(white);
        yield return Wait.Seconds(holdTime);
        while (Fade(white, middle, segment))
            yield return null;
        while (Fade(middle, black, segment))
            yield return null;
        Write(black);
    }

    public IEnumerator DoorFlash()
    {
        Write(doorFlash);
        yield return Wait.Seconds(0.13f);
        while (Fade(doorFlash, doorAfterglow, 0.17f))
            yield return null;
        Write(doorAfterglow);
        while (Fade(doorAfterglow, black, 0.31f))
            yield return null;
        Write(black);
    }

    public IEnumerator Burn()
    {
        Write(burn);
        while (Fade(black, burn, 0.2f))
            yield return null;
        Write(burn);
        while (Fade(burn, black, 0.2f))
            yield return null;
        Write(black);
    }

    /// <summary>Writes one frame of a fade. Once the fade is over, resets the clock for the next one and returns false.</summary>
    private bool Fade(Color from, Color to, float seconds)
    {
        if (elapsed >= seconds)
        {
            elapsed = 0;
            return false;
        }

        elapsed += Time.Delta;
        Write(Color.Lerp(from, to, Math.Clamp(elapsed / seconds, 0, 1)));
        return true;
    }

    private void Write(Color color)
    {
        // The caller's coroutine may outlive the entity, which by then can belong to someone else.
        if (entity.EntityId != entityId)
            return;
        try
        {
            foreach (Renderer renderer in entity.GatheredRenderers)
            {
                if (renderer == null)
                {
                    Log.Error("Renderer is null");
                    return;
                }

                RendererData.WriteColor(renderer, nameId, color);
            }
        }
        catch (Exception e)
        {
            Log.Warning("Renderer is null or has been destroyed: " + e.Message);
        }
    }
}
