using QUON.Resource;
using varn;

namespace QUON.Common;

/// <summary>The load of a texture that the colour and the gray picture of an atlas share.</summary>
internal sealed class TextureLoad
{
    private readonly Action<TextureLoad> done;
    private readonly Action<AssetRequest> completed;
    private int holders;
    private bool isGivenBack;

    public TextureLoad(string path, Action<TextureLoad> done)
    {
        (Path, this.done) = (path, done);
        completed = Complete;
    }

    public string Path { get; }

    /// <summary>Null before the first answer and when there is nothing of that name.</summary>
    public AssetRequest? Request { get; private set; }

    /// <summary>Whether an answer is still to come.</summary>
    public bool IsRunning { get; private set; }

    public bool IsLoaded => Request is { isDone: true, isError: false } && Request.asset != null;

    /// <summary>False when there is nothing of that name.</summary>
    public bool Start(bool synchronously)
    {
        IsRunning = true;
        AssetRequest? request = synchronously
            ? AssetsManager.LoadAssetSync(Path, ResourceType.Texture, completed)
            : AssetsManager.LoadAssetAsync(Path, ResourceType.Texture, completed);
        IsRunning &= request != null;
        // Whoever was told within the call may have had enough already.
        if (!isGivenBack)
            Request = request;
        return request != null;
    }

    /// <summary>Tells once more that it is loaded, in a later frame.</summary>
    public void TellAgain()
    {
        if (IsRunning || Request == null)
            return;
        IsRunning = true;
        Request.AddCompleteCallBack(completed);
        AssetsManager.InvokeCompleteNoRation(Request);
    }

    public void Retain() => holders++;

    /// <summary>True when nobody needs it any more: the texture is given back.</summary>
    public bool Release()
    {
        if (--holders > 0)
            return false;
        isGivenBack = true;
        Request?.RemoveCompleteCallBack(completed);
        Request?.Release();
        Request = null;
        return true;
    }

    private void Complete(AssetRequest request)
    {
        IsRunning = false;
        // A load within the call answers before it returns the request.
        Request = request;
        done(this);
    }
}
