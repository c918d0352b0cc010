using QUON.Resource;
using varn;

namespace QUON.Common;

/// <summary>A reference-counted texture load, shared by the colour and the gray copy of an atlas image.</summary>
internal sealed class TextureLoad
{
    private readonly Action<TextureLoad> done;
    private readonly Action<AssetRequest> completed;
    private int refCount;
    private bool isReleased;

    public TextureLoad(string path, Action<TextureLoad> done)
    {
        (Path, this.done) = (path, done);
        completed = Complete;
    }

    public string Path { get; }

    /// <summary>Null before <see cref="Start"/>, after the last release, and if the asset is unknown.</summary>
    public AssetRequest? Request { get; private set; }

    /// <summary>Whether the completion callback is still pending.</summary>
    public bool IsRunning { get; private set; }

    public bool IsLoaded => Request is { isDone: true, isError: false } && Request.asset != null;

    /// <summary>Starts the load; returns false if the asset is unknown.</summary>
    public bool Start(bool synchronously)
    {
        IsRunning = true;
        AssetRequest? request = synchronously
            ? AssetsManager.LoadAssetSync(Path, ResourceType.Texture, completed)
            : AssetsManager.LoadAssetAsync(Path, ResourceType.Texture, completed);
        IsRunning &= request != null;
        // After a synchronous completion the callback may already have released this load.
        if (!isReleased)
            Request = request;
        return request != null;
    }

    /// <summary>Invokes the completion callback once more, in a later frame.</summary>
    public void CompleteAgain()
    {
        if (IsRunning || Request == null)
            return;
        IsRunning = true;
        Request.AddCompleteCallBack(completed);
        AssetsManager.InvokeCompleteNoRation(Request);
    }

    public void Retain() => refCount++;

    /// <summary>Drops one reference; the last one releases the asset request and returns true.</summary>
    public bool Release()
    {
        if (--refCount > 0)
            return false;
        isReleased = true;
        Request?.RemoveCompleteCallBack(completed);
        Request?.Release();
        Request = null;
        return true;
    }

    private void Complete(AssetRequest request)
    {
        IsRunning = false;
        // A synchronous load completes before Start has stored the request.
        Request = request;
        done(this);
    }
}
