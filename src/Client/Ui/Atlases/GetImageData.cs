using Engine.Application;
using Engine.Graphics;
using varn;

namespace QUON.Common;

/// <summary>Receives the material of an image's atlas page and its UVs there; the material is null if the image isn't available.</summary>
public delegate void OnCallBackMetRect(Material? material, Rect uvRect);

/// <summary>The reference-counted, pooled record of an image in a <see cref="DynamicAtlas"/>.</summary>
public class GetImageData
{
    /// <summary>Invoked whenever the image is packed, fails or is evicted.</summary>
    internal OnCallBackMetRect? CallBacks;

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

    /// <summary>The request for the source texture; null if it failed, or if the image was still on a page from an earlier use.</summary>
    internal AssetRequest? Load { get; set; }

    /// <summary>The completion callback of <see cref="Load"/>.</summary>
    internal Action<AssetRequest>? Loaded { get; set; }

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
        isGray = false;
        texIndex = -1;
        refCount = 0;
        CallBacks = null;
    }

    internal void Notify(Material? material, Rect uv) =>
        Callbacks.Run(ref CallBacks, (material, uv), static (callback, result) => callback(result.material, result.uv));
}
