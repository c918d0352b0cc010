using System.Collections;
using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
using Engine.Web;

namespace QUON.Common;

/// <summary>The picture at one web address, shared by all who show it.</summary>
public class NetImageDownloader
{
    public const int MAX_TRY_COUNTER = 3;

    private const int TimeoutSeconds = 60;

    // Anyone may have made the file. This is enough for a 4K screenshot, and takes 32 MB.
    private const int MaxPixels = 4096 * 2048;

    public EAssetDataStatus status;
    public Texture? texture;
    public string downloadPath = "";
    public string localFullPath = "";

    private WebRequest? webRequest;
    private Loading<Texture>? decoding;
    private Routine? routine;
    private TextureCallBack? callBack;
    private int mRefCounter;

    /// <summary>Gets the picture, or null when it can't be had.</summary>
    public delegate void TextureCallBack(Texture? tex);

    /// <summary>How often a failed download is still tried again.</summary>
    public int tryCounter { get; set; } = MAX_TRY_COUNTER;

    public int GetRef() => mRefCounter;

    public void AddToDoFunc(TextureCallBack? callBack)
    {
        this.callBack += callBack;
        mRefCounter++;
        tryCounter = MAX_TRY_COUNTER;
    }

    public void RemoveToDoFunc(TextureCallBack? callBack)
    {
        this.callBack -= callBack;
        mRefCounter--;
    }

    /// <summary>Tells the picture to all who wait for it.</summary>
    public void InvokeCallBack()
    {
        // Cleared first: a callback may ask for the same picture again.
        TextureCallBack? waiting = callBack;
        callBack = null;
        foreach (TextureCallBack each in Delegate.EnumerateInvocationList(waiting))
        {
            try
            {
                each(texture);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }

    /// <summary>Takes the picture from a file.</summary>
    public void LoadTextureFromLocal(string localFullPath)
    {
        this.localFullPath = localFullPath;
        NetImageDownloaderManager.instance.RestartRoutine(ref routine, Decode());
    }

    /// <summary>Loads the picture into a file, and takes it from there.</summary>
    public void DownloadToLocal(string localFullPath)
    {
        this.localFullPath = localFullPath;
        TryDownloadToLocal();
    }

    public void TryDownloadToLocal() => NetImageDownloaderManager.instance.RestartRoutine(ref routine, Download());

    /// <summary>Breaks off, and gives the picture up.</summary>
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
        callBack = null;
        mRefCounter = 0;
        status = EAssetDataStatus.None;
    }

    public static void Recycle(NetImageDownloader? downloader) => downloader?.Recycle();

    /// <summary>True for a file on another host. URLs may come from other players, and opening a share can send it the user's login.</summary>
    private static bool IsNetworkShare(string url)
    {
        const string scheme = "file://";
        bool isFileUrl = url.StartsWith(scheme, StringComparison.OrdinalIgnoreCase);
        return (isFileUrl ? url[scheme.Length..] : url) switch
        {
            // Elsewhere this is a local path, as "file:///" + path produces it.
            ['/', '/', ..] => OperatingSystem.IsWindows(),
            ['/' or '\\', '/' or '\\' or '?', ..] => true,
            var path => isFileUrl && !Path.IsPathRooted(path),
        };
    }

    private IEnumerator Download()
    {
        if (IsNetworkShare(downloadPath))
        {
            Log.Error($"Images are not loaded from network shares,{downloadPath}");
            tryCounter = 0;
            status = EAssetDataStatus.Fail;
            yield break;
        }

        webRequest = WebRequest.Get(downloadPath);
        webRequest.SaveTo = localFullPath;
        webRequest.TimeoutSeconds = TimeoutSeconds;
        yield return webRequest.Send();
        string error = webRequest.Error;
        webRequest = null;
        if (error.Length == 0)
        {
            yield return Decode();
            yield break;
        }

        Log.Error($"{error},{downloadPath}");
        status = EAssetDataStatus.Fail;
    }

    private IEnumerator Decode()
    {
        webRequest = WebRequest.Get("file://" + localFullPath);
        yield return webRequest.Send();
        byte[] file = webRequest.Reply?.Bytes ?? [];
        webRequest = null;
        decoding = Texture.DecodeAsync(file, MaxPixels, downloadPath);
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
        // Damaged, or no picture at all: the next attempt downloads it anew.
        if (File.Exists(localFullPath))
            File.Delete(localFullPath);
    }
}
