using Engine.Application;
using Engine.Graphics;

namespace QUON.Common;

/// <summary>Receives the material of an image's atlas page and its UVs there; the material is null if the image isn't available.</summary>
public delegate void OnCallBackMetRect(Material? material, Rect uvRect);

/// <summary>The reference-counted, pooled record of an image in a <see cref="DynamicAtlas"/>.</summary>
public class GetImageData
{
    private OnCallBackMetRect? notified;

    /// <summary>The path, prefixed with "#" for the gray copy.</summary>
    public string key { get; internal set; } = "";

    /// <summary>The texture's path.</summary>
    public string url { get; internal set; } = "";

    public bool isGray { get; internal set; }

    /// <summary>The page index; -1 while the image isn't packed.</summary>
    public int texIndex { get; internal set; } = -1;

    public int refCount { get; private set; }

    /// <summary>The UV rectangle that callbacks receive.</summary>
    public Rect rect { get; internal set; }

    public IntegerRectangle? rectangle { get; internal set; }

    /// <summary>The load of the source texture; null if it failed, or if the image was still on a page from an earlier use.</summary>
    internal TextureLoad? Load { get; set; }

    /// <summary>The callbacks waiting for the image to be packed.</summary>
    internal OnCallBackMetRect? Waiting { get; set; }

    /// <summary>The callbacks that were already invoked; they are invoked again when the page is repacked.</summary>
    internal OnCallBackMetRect? Notified
    {
        get => notified;
        set => notified = value;
    }

    public void Retain() => refCount++;

    public void Release()
    {
        if (--refCount >= 0)
            return;
        Log.Error("=>>>>> dynamicAtlas Release Error   refCount：" + refCount);
        refCount = 0;
    }

    public bool IsUnused() => refCount <= 0;

    /// <summary>Resets the record before it returns to the pool.</summary>
    public void Recycle()
    {
        rectangle?.Recycle();
        rectangle = null;
        Load = null;
        isGray = false;
        texIndex = -1;
        refCount = 0;
        Waiting = Notified = null;
    }

    /// <summary>Invokes the waiting callbacks and moves them to <see cref="Notified"/>.</summary>
    internal void Notify(Material? material, Rect uv)
    {
        notified += Waiting;
        Waiting = null;
        Callbacks.Run(ref notified, (material, uv), static (callback, result) => callback(result.material, result.uv));
    }
}
