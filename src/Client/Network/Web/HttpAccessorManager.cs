using Engine.Application;
using Engine.Web;

namespace QUON.Common;

/// <summary>Runs concurrent web requests on pooled <see cref="HttpAccessor"/> components. Callbacks run on the main thread.</summary>
public class HttpAccessorManager : Singleton<HttpAccessorManager>
{
    private static string extendUrl = "";

    private readonly List<HttpAccessor> mHttpAccessorList = [];

    static HttpAccessorManager() => App.Ended += static () => extendUrl = "";

    /// <summary>
    /// Starts a GET. With <c>checkRepeated</c>, returns false and never calls back when the URL is already loading, with any query.
    /// It still counts as loading in its own callback: to try again there, pass false.
    /// </summary>
    /// <inheritdoc cref="HttpAccessor.StartRequestGet"/>
    public bool StartRequestGet(string url, HttpAccessor.ResponseDelegate? callback, int timeout, bool retryOnce = false, WebForm? postForm = null,
        bool checkRepeated = true)
    {
        if (Rent(url, checkRepeated) is not { } accessor)
            return false;
        accessor.StartRequestGet(url, callback, timeout, retryOnce, postForm);
        return true;
    }

    /// <summary>Starts a JSON POST. <c>checkRepeated</c> works as in <see cref="StartRequestGet"/>.</summary>
    public bool StartRequestPost(string url, HttpAccessor.ResponseDelegate? callback, int timeout, bool retryOnce = false, string jsonData = "",
        bool checkRepeated = true)
    {
        if (Rent(url, checkRepeated) is not { } accessor)
            return false;
        accessor.StartRequestPost(url, callback, timeout, retryOnce, jsonData);
        return true;
    }

    /// <summary>Starts a GET with a cache-busting query that changes on each launch. The URL must not have a query already.</summary>
    public bool StartRequestGetEx(string url, HttpAccessor.ResponseDelegate? callback, int timeout, bool retryOnce = false, WebForm? postForm = null)
    {
        if (extendUrl.Length == 0)
            extendUrl = "?" + Time.UtcNow.ToLocalTime().Ticks;
        return StartRequestGet(url + extendUrl, callback, timeout, retryOnce, postForm);
    }

    /// <summary>Starts a GET for a text of limited length, also when the URL is already loading.</summary>
    internal bool StartTextRequest(string url, HttpAccessor.ResponseDelegate callback, int timeout, long maxBytes)
    {
        if (Rent(url, checkRepeated: false) is not { } accessor)
            return false;
        accessor.MaxBytes = maxBytes;
        return accessor.StartRequestGet(url, callback, timeout);
    }

    /// <summary>Returns finished accessors to the pool.</summary>
    public override void OnUpdate(float deltaTime)
    {
        for (int i = mHttpAccessorList.Count - 1; i >= 0; i--)
        {
            HttpAccessor accessor = mHttpAccessorList[i];
            if (accessor == null || !accessor.HttpEnd)
                continue;
            accessor.Reset();
            mHttpAccessorList.RemoveAt(i);
            ComponentPool.Instance.AddToCache(accessor);
        }
    }

    /// <summary>Stops tracking the running requests: they still call back, but their accessors don't return to the pool.</summary>
    public override void Clear() => mHttpAccessorList.Clear();

    private HttpAccessor? Rent(string url, bool checkRepeated)
    {
        if (checkRepeated && IsLoading(url))
            return null;
        HttpAccessor? accessor = ComponentPool.Instance.GetStageBehaviour<HttpAccessor>();
        if (accessor == null)
            return null;
        // It must outlive both the scene and the pool, or the request would never call back.
        accessor.Transform.SetParent(null, keepWorld: false);
        accessor.SceneObject.KeepAcrossScenes();
        accessor.SceneObject.Active = true;
        mHttpAccessorList.Add(accessor);
        return accessor;
    }

    private bool IsLoading(string url)
    {
        foreach (HttpAccessor accessor in mHttpAccessorList)
        {
            if (accessor != null && accessor.IsLoading(url))
                return true;
        }

        return false;
    }
}
