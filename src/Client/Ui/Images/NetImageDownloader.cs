using System.Collections;
using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
using Engine.Web;

namespace QUON.Common;

/// <summary>Loads the image at one URL into a reference-counted texture. Managed by <see cref="NetImageDownloaderManager"/>.</summary>
public class NetImageDownloader
{
    public const int MAX_TRY_COUNTER = 3;

    private const int TimeoutSeconds = 60;
    private const string FileScheme = "file://";

    // URLs may come from other players. These limits allow a 4K screenshot and cap the decoded size at 32 MB.
    private const int MaxPixels = 4096 * 2048;
    private const long MaxFileBytes = 32 << 20;

    public EAssetDataStatus status;
    public Texture? texture;
    public string downloadPath = "";
    public string localFullPath = "";

    private WebRequest? webRequest;
    private Loading<Texture>? decoding;
    private Routine? routine;
    private TextureCallBack? callBacks;
    private int mRefCounter;

    /// <summary>Receives the shared texture, or null when loading has failed.</summary>
    public delegate void TextureCallBack(Texture? tex);

    /// <summary>The retries left after a failed download.</summary>
    public int tryCounter { get; set; } = MAX_TRY_COUNTER;

    internal bool IsTransferring => webRequest != null;

    internal string Server { get; private set; } = "";

    public int GetRef() => mRefCounter;

    public void AddToDoFunc(TextureCallBack? callBack)
    {
        callBacks += callBack;
        mRefCounter++;
        tryCounter = MAX_TRY_COUNTER;
    }

    public void RemoveToDoFunc(TextureCallBack? callBack)
    {
        callBacks -= callBack;
        mRefCounter--;
    }

    /// <summary>Invokes and removes the pending callbacks. Their exceptions are logged.</summary>
    public void InvokeCallBack() => Callbacks.RunOnce(ref callBacks, this, static (callBack, self) => callBack(self.texture));

    /// <summary>Decodes the texture from a cached file.</summary>
    public void LoadTextureFromLocal(string localFullPath)
    {
        this.localFullPath = localFullPath;
        NetImageDownloaderManager.instance.RestartRoutine(ref routine, Decode(wasCached: true));
    }

    /// <summary>Downloads the image to a file, then decodes it.</summary>
    public void DownloadToLocal(string localFullPath)
    {
        this.localFullPath = localFullPath;
        TryDownloadToLocal();
    }

    public void TryDownloadToLocal() => NetImageDownloaderManager.instance.RestartRoutine(ref routine, Download());

    /// <summary>Cancels any load and destroys the texture.</summary>
    public void Recycle()
    {
        if (NetImageDownloaderManager.CheckInstance())
            NetImageDownloaderManager.instance.StopRoutine(routine);
        routine = null;
        webRequest?.Dispose();
        webRequest = null;
        decoding?.Dispose();
        decoding = null;
        EngineObject.Destroy(texture);
        texture = null;
        callBacks = null;
        mRefCounter = 0;
        status = EAssetDataStatus.None;
    }

    public static void Recycle(NetImageDownloader? downloader) => downloader?.Recycle();

    /// <summary>True for a file on another host. URLs may come from other players, and opening a share can send it the user's login.</summary>
    private static bool IsNetworkShare(string url)
    {
        bool isFileUrl = url.StartsWith(FileScheme, StringComparison.OrdinalIgnoreCase);
        return (isFileUrl ? url[FileScheme.Length..] : url) switch
        {
            // A share only on Windows. Elsewhere it is a local path, as "file:///" + path produces it.
            ['/', '/', ..] => OperatingSystem.IsWindows(),
            ['/' or '\\', '/' or '\\' or '?', ..] => true,
            var path => isFileUrl && !Path.IsPathRooted(path),
        };
    }

    private IEnumerator Download()
    {
        if (IsNetworkShare(downloadPath))
        {
            Log.Error($"Images are not loaded from network shares,{Secrets.Mask(downloadPath)}");
            tryCounter = 0;
            status = EAssetDataStatus.Fail;
            yield break;
        }

        Server = Uri.TryCreate(downloadPath, UriKind.Absolute, out Uri? address) ? address.Authority : "";
        // An image that its list has scrolled past lets the others go first.
        var wanted = Wait.Until(() => mRefCounter != 0);
        while (!NetImageDownloaderManager.instance.TryBeginDownload(Server))
            yield return wanted;
        webRequest = WebRequest.Get(downloadPath);
        webRequest.SaveTo = localFullPath;
        webRequest.MaxBytes = MaxFileBytes;
        webRequest.TimeoutSeconds = TimeoutSeconds;
        yield return webRequest.Send();
        string error = webRequest.Error;
        bool isTooLong = webRequest.IsTooLong;
        webRequest = null;
        if (error.Length == 0)
        {
            yield return Decode(wasCached: false);
            yield break;
        }

        Log.Error($"{error},{Secrets.Mask(downloadPath)}");
        if (isTooLong)
            tryCounter = 0;
        status = EAssetDataStatus.Fail;
    }

    private IEnumerator Decode(bool wasCached)
    {
        webRequest = WebRequest.Get(FileScheme + localFullPath);
        webRequest.MaxBytes = MaxFileBytes;
        yield return webRequest.Send();
        byte[] file = webRequest.Reply?.Bytes ?? [];
        webRequest = null;
        decoding = Texture.DecodeAsync(file, MaxPixels, Secrets.Mask(downloadPath));
        yield return decoding;
        texture = decoding.Result;
        decoding = null;
        routine = null;
        if (texture != null)
        {
            status = EAssetDataStatus.Success;
            InvokeCallBack();
            yield break;
        }

        status = EAssetDataStatus.Fail;
        // After a complete download, a retry would only fetch the same refused file.
        if (!wasCached)
            tryCounter = 0;
        // The file is corrupt or not an image; delete it so that the next attempt downloads it again.
        if (File.Exists(localFullPath))
            File.Delete(localFullPath);
    }
}
