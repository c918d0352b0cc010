using System.Collections;
using BrennAsset;
using Engine.Application;
using Engine.Assets;
using Engine.Scene;
using QUON.Downloader;

namespace varn;

/// <summary>
/// A reference-counted load from an asset package, shared by all loads of the same asset. Call <see cref="Reference.Release"/> once per load;
/// the asset is unloaded after the last release. Yield the request in a coroutine, or await its <see cref="Task"/>.
/// </summary>
public class AssetRequest : Reference, IEnumerator, IDisposable
{
    public float questDoneRestTime = 3;

    private readonly List<Action<AssetRequest>> completedList = [];
    private TaskCompletionSource? taskCompletionSource;
    private LoadState currentState;
    private bool completing;

    /// <summary>The completion callback that is being invoked, or null.</summary>
    public static Action<AssetRequest>? CurCompleteAction { get; private set; }

    /// <summary>The key under which the request is shared: the asset's path or the bundle's name.</summary>
    public string url { get; set; } = "";

    /// <summary>Null for a whole bundle.</summary>
    public AssetInfo? assetInfo { get; set; }

    public BundleInfo mainBundle { get; set; } = null!;

    public VarnSystemImpl assetSystemImpl { get; set; } = null!;

    /// <summary>Why the load failed; null or empty otherwise.</summary>
    public string? error { get; set; }

    public string? text { get; set; }

    public byte[]? bytes { get; set; }

    /// <summary>The loaded asset, owned by the request. Null while loading, after a failure and after unloading.</summary>
    public EngineObject? asset { get; set; }

    /// <summary>The name under which the asset or bundle was requested.</summary>
    public string resKey => assetInfo?.resKey ?? mainBundle.Bundle.BundleName;

    /// <summary>Setting <see cref="LoadState.Loaded"/> invokes the completion callbacks.</summary>
    public LoadState loadState
    {
        get => currentState;
        set
        {
            currentState = value;
            if (value == LoadState.Loaded)
                Complete();
        }
    }

    public bool isDone => currentState is LoadState.Loaded or LoadState.Unload;

    public bool isError => !string.IsNullOrEmpty(error);

    /// <summary>From 0 to 1.</summary>
    public virtual float progress => 1;

    /// <summary>Completes when the request succeeds, fails or is unloaded, and never faults: check <see cref="error"/>.</summary>
    public Task Task
    {
        get
        {
            if (taskCompletionSource == null)
            {
                taskCompletionSource = new TaskCompletionSource();
                if (isDone)
                    taskCompletionSource.SetResult();
            }

            return taskCompletionSource.Task;
        }
    }

    object? IEnumerator.Current => null;

    /// <summary>Mirrors membership in <see cref="AssetLoads.Loading"/>, which saves searching the list.</summary>
    internal bool IsInLoadingList { get; set; }

    internal bool IsInLoadedList { get; set; }

    internal bool HasPendingCallbacks => completedList.Count > 0;

    /// <summary>True while the request waits for a download.</summary>
    internal virtual bool IsDownloading => currentState is LoadState.Download or LoadState.CheckDownload;

    public T? GetAsset<T>() where T : class => asset as T;

    /// <summary>
    /// Adds a completion callback. If the request is done already, the callback is invoked only after another load of the same asset
    /// or after <see cref="AssetsManager.InvokeCompleteNoRation"/>.
    /// </summary>
    public void AddCompleteCallBack(Action<AssetRequest>? completed)
    {
        if (completed != null)
            completedList.Add(completed);
    }

    public void RemoveCompleteCallBack(Action<AssetRequest>? completed)
    {
        // The running callback stays at index 0 until it returns; Complete removes it.
        if (completed != null && !(completing && completed == completedList[0]))
            completedList.Remove(completed);
    }

    public void Dispose() => Release();

    bool IEnumerator.MoveNext() => !isDone;

    void IEnumerator.Reset() { }

    /// <summary>Starts the load. For the loader only: game code doesn't call it.</summary>
    public virtual void Load()
    {
        error = $"AssetRequest error is {assetInfo?.AssetPath}";
        Log.Error(error);
    }

    /// <summary>Advances the load by one frame. False when no further update is needed.</summary>
    public virtual bool Update()
    {
        if (isDone)
            Complete();
        return false;
    }

    public virtual void Unload()
    {
        if (asset == null)
            return;
        if (asset is not SceneObject)
            LoadedAssets.Unload(asset);
        asset = null;
        MarkUnloaded();
    }

    /// <summary>Called when a synchronous load finds this request unfinished. Requests that can't finish early ignore it.</summary>
    public virtual void LoadImmediate() => Load();

    /// <summary>Starts the load. If that throws, the request is unregistered and unloaded, or the next load would reuse it.</summary>
    internal void Begin(Action unregister)
    {
        try
        {
            Load();
        }
        catch
        {
            unregister();
            Unload();
            throw;
        }
    }

    /// <summary>Calls <see cref="Update"/>. An exception fails only this request, not the update of the others.</summary>
    internal bool Step()
    {
        // Another request's callback may have unloaded everything.
        if (currentState == LoadState.Unload)
            return false;
        try
        {
            return Update();
        }
        catch (Exception e)
        {
            Log.Exception(e);
            Fail(e.Message);
            return false;
        }
    }

    internal void LogFailure() => Log.Error($"加载失败：{url}({error})");

    internal void Fail(string reason)
    {
        error = reason;
        loadState = LoadState.Loaded;
    }

    /// <summary>Returns the path of a downloaded file. After an update, it may be that of a newer version than the request has asked for.</summary>
    protected string Accept(DownloaderTaskData downloaded)
    {
        if (downloaded.saveFilePath != mainBundle.Bundle.CachedDataFilePath && downloaded.userData is BundleInfo newer)
            mainBundle = newer;
        return downloaded.saveFilePath;
    }

    protected void Complete()
    {
        if (completing)
            return;
        completing = true;
        while (completedList.Count > 0)
        {
            CurCompleteAction = completedList[0];
            try
            {
                CurCompleteAction(this);
            }
            catch (Exception e)
            {
                Log.Error(Log.StackTrace(e));
                Log.Exception(e);
            }

            CurCompleteAction = null;
            completedList.RemoveAt(0);
        }

        completing = false;
        taskCompletionSource?.TrySetResult();
    }

    /// <summary>Marks the request as unloaded and resumes code that still awaits it.</summary>
    protected void MarkUnloaded()
    {
        currentState = LoadState.Unload;
        taskCompletionSource?.TrySetResult();
    }
}
