using Engine.Application;
using Engine.Graphics;

namespace QUON.Common;

/// <summary>Told where a picture is: the material of its page and its part of it; without material when there is none.</summary>
public delegate void OnCallBackMetRect(Material? material, Rect uvRect);

/// <summary>A picture that widgets have asked an atlas for.</summary>
public class GetImageData
{
    /// <summary>The path, with "#" before it for the gray copy.</summary>
    public string key { get; internal set; } = "";

    /// <summary>The texture's path.</summary>
    public string url { get; internal set; } = "";

    public bool isGray { get; internal set; }

    /// <summary>The page; -1 while it has no place.</summary>
    public int texIndex { get; internal set; } = -1;

    public int refCount { get; private set; }

    /// <summary>What is answered: shares of the page.</summary>
    public Rect rect { get; internal set; }

    public IntegerRectangle? rectangle { get; internal set; }

    /// <summary>The load of its texture; null when it stands on a page from before, or failed.</summary>
    internal TextureLoad? Load { get; set; }

    /// <summary>Who waits for its place.</summary>
    internal OnCallBackMetRect? Waiting { get; set; }

    /// <summary>Who was answered. After a page was emptied they are answered again.</summary>
    internal OnCallBackMetRect? Answered { get; set; }

    public void Retain() => refCount++;

    public void Release()
    {
        if (--refCount >= 0)
            return;
        Log.Error("=>>>>> dynamicAtlas Release Error   refCount：" + refCount);
        refCount = 0;
    }

    public bool IsUnused() => refCount <= 0;

    /// <summary>Nothing of this picture may show in the next one that the record stands for.</summary>
    public void Recycle()
    {
        rectangle?.Recycle();
        rectangle = null;
        Load = null;
        (isGray, texIndex, refCount) = (false, -1, 0);
        Waiting = Answered = null;
    }

    /// <summary>Answers all who wait.</summary>
    internal void Answer(Material? material, Rect uv)
    {
        OnCallBackMetRect? told = Waiting;
        Waiting = null;
        Answered += told;
        foreach (OnCallBackMetRect callback in Delegate.EnumerateInvocationList(told))
        {
            try
            {
                callback(material, uv);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }
}
