using System.Collections;
using BrennAsset;
using Engine.Application;
using Engine.Assets;
using Engine.Scene;

namespace varn;

/// <summary>
/// A load from an asset package, shared by all who ask for the same. Each load hands out one reference, to be given back
/// with <see cref="Reference.Release"/>. A routine or an <c>await</c> can wait for it.
/// </summary>
public class AssetRequest : Reference, IEnumerator, IDisposable
{
    public float questDoneRestTime = 3;

    private readonly List<Action<AssetRequest>> completedList = [];
    private TaskCompletionSource? taskCompletionSource;
    private LoadState currentState;
    private bool completing;

    /// <summary>The callback that runs at this moment.</summary>
    public static Action<AssetRequest>? CurCompleteAction { get; private set; }

    /// <summary>The key under which it is shared: the asset's path or the bundle's name.</summary>
    public string url { get; set; } = "";

    /// <summary>Null for a whole bundle.</summary>
    public AssetInfo? assetInfo { get; set; }

    public BundleInfo mainBundle { get; set; } = null!;

    public VarnSystemImpl assetSystemImpl { get; set; } = null!;

    /// <summary>Why it failed, else empty.</summary>
    public string? error { get; set; }

    public string? text { get; set; }

    public byte[]? bytes { get; set; }

    /// <summary>What was loaded.</summary>
    public EngineObject? asset { get; set; }

    /// <summary>The name by which it was asked for.</summary>
    public string resKey => assetInfo?.resKey ?? mainBundle.Bundle.BundleName;

    /// <summary>Reaching <see cref="LoadState.Loaded"/> calls back whoever waits.</summary>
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

    /// <summary>Ends with the request, also when that fails: look at <see cref="error"/>.</summary>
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

    /// <summary>Where the loading system has it; saves a search through its lists.</summary>
    internal bool IsInLoadingList { get; set; }

    internal bool IsInLoadedList { get; set; }

    internal bool HasPendingCallbacks => completedList.Count > 0;

    /// <summary>Whether it waits for a file from a server.</summary>
    internal virtual bool IsDownloading => currentState is LoadState.Download or LoadState.CheckDownload;

    public T? GetAsset<T>() where T : class => asset as T;

    /// <summary>Adds a callback for the next completion. On a request that is done already it waits for a new load of the same, or for <see cref="AssetsManager.InvokeCompleteNoRation"/>.</summary>
    public void AddCompleteCallBack(Action<AssetRequest>? completed)
    {
        if (completed != null)
            completedList.Add(completed);
    }

    public void RemoveCompleteCallBack(Action<AssetRequest>? completed)
    {
        // The one that runs stands first until it returns, and takes itself off.
        if (completed != null && !(completing && completed == completedList[0]))
            completedList.Remove(completed);
    }

    public void Dispose() => Release();

    bool IEnumerator.MoveNext() => !isDone;

    void IEnumerator.Reset() { }

    /// <summary>Called by the loading system, as are the next three.</summary>
    public virtual void Load()
    {
        error = $"AssetRequest error is {assetInfo?.AssetPath}";
        Log.Error(error);
    }

    /// <summary>One step; false when no more are needed.</summary>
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
        EndUnloaded();
    }

    /// <summary>Somebody needs it now. Not every kind can hurry.</summary>
    public virtual void LoadImmediate() => Load();

    /// <summary>Begins the load. One that can't even begin must not stay in the lists: the next try would find it there.</summary>
    internal void Begin(Action forget)
    {
        try
        {
            Load();
        }
        catch
        {
            forget();
            Unload();
            throw;
        }
    }

    /// <summary>One step of the frame; an error in it ends this request and not the loading of all others.</summary>
    internal bool Step()
    {
        // A callback of another one may have unloaded everything.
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

    protected void Complete()
    {
        if (completing)
            return;
        completing = true;
        try
        {
            while (completedList.Count > 0)
            {
                CurCompleteAction = completedList[0];
                CurCompleteAction(this);
                CurCompleteAction = null;
                completedList.RemoveAt(0);
            }
        }
        catch (Exception e)
        {
            Log.Error(Log.StackTrace(e));
            Log.Exception(e);
        }
        finally
        {
            CurCompleteAction = null;
            completing = false;
            completedList.Clear();
            taskCompletionSource?.TrySetResult();
        }
    }

    /// <summary>The end. Whoever still awaits it goes on.</summary>
    protected void EndUnloaded()
    {
        currentState = LoadState.Unload;
        taskCompletionSource?.TrySetResult();
    }
}
