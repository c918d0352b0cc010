using System.Text;
using Engine.Application;
using Engine.Scene;
using Engine.Web;

/// <summary>Runs one web request at a time and calls back once.</summary>
public class HttpAccessor : StageBehaviour
{
    private const int DefaultTimeout = 3000;
    private const string Post = "POST";

    private string mUrl = "";
    private string method = "GET";
    private int mTimeout = DefaultTimeout;
    private bool mRetryOnce;
    private bool mDownloading;
    private ResponseDelegate? mCurrentCallback;
    private WebRequest? mHttpHandler;
    private string mLastError = "";
    private string postData = "";
    private WebForm? postForm;

    /// <summary>Gets the reply as text and bytes; after a failure the text says why.</summary>
    public delegate void ResponseDelegate(string responseStr, byte[]? reponseData, bool requestSuc);

    /// <summary>Codes for the callers' own use.</summary>
    public static class THTTPCode
    {
        public const int SUCCESS = 1;
        public const int err_CreateHandle = -301;
        public const int err_TimeOut = -302;
        public const int err_Other = -399;
    }

    /// <summary>Whether no request runs.</summary>
    public bool HttpEnd => !mDownloading;

    /// <summary>Why the latest request failed; empty when it didn't, or when nobody wanted to know.</summary>
    public string LastError => mLastError;

    /// <summary>Asks for an address; false when that is under way already.</summary>
    /// <param name="url">A web or file address.</param>
    /// <param name="callback">Called once.</param>
    /// <param name="timeout">In milliseconds; at least a second.</param>
    /// <param name="retryOnce">Whether a failure is followed by a second attempt.</param>
    /// <param name="postForm">Kept for a POST without a text.</param>
    public bool StartRequestGet(string? url, ResponseDelegate? callback, int timeout, bool retryOnce = false, WebForm? postForm = null)
    {
        if (IsLoading(url))
            return false;
        this.postForm = postForm;
        Start("GET", url!, callback, timeout, retryOnce);
        return true;
    }

    /// <summary>Sends a JSON text; false when that address is being asked already.</summary>
    public bool StartRequestPost(string? url, ResponseDelegate? callback, int timeout, bool retryOnce = false, string postData = "")
    {
        if (IsLoading(url))
            return false;
        this.postData = postData ?? "";
        if (this.postData.Length > 0)
            postForm = null;
        Start(Post, url!, callback, timeout, retryOnce);
        return true;
    }

    /// <summary>Whether an address is being asked, whatever its query. An empty one always is.</summary>
    public bool IsLoading(string? url)
    {
        if (string.IsNullOrEmpty(url))
            return true;
        if (!mDownloading)
            return false;
        int query = url.IndexOf('?');
        return mUrl.AsSpan().Contains(query > 0 ? url.AsSpan(0, query) : url, StringComparison.Ordinal);
    }

    /// <summary>Breaks off and forgets the request.</summary>
    public void Reset()
    {
        mUrl = "";
        mDownloading = false;
        mTimeout = DefaultTimeout;
        mCurrentCallback = null;
        mRetryOnce = false;
        postForm = null;
        mHttpHandler?.Dispose();
        mHttpHandler = null;
    }

    protected override void OnFrame()
    {
        if (!mDownloading || mHttpHandler is not { IsDone: true } ended)
            return;
        bool succeeded = ended.Error.Length == 0;
        if (!succeeded)
            Log.Warning($"{ended.Error} -- {mUrl}");
        if (!succeeded && mRetryOnce && mCurrentCallback != null)
        {
            mRetryOnce = false;
            Send();
            return;
        }

        ResponseDelegate? callback = mCurrentCallback;
        mCurrentCallback = null;
        mRetryOnce = false;
        try
        {
            if (succeeded)
            {
                callback?.Invoke(ended.Reply!.Text, ended.Reply.Bytes, true);
            }
            else if (callback != null)
            {
                mLastError = "[error] " + ended.Error;
                callback(mLastError, null, false);
            }
        }
        finally
        {
            // Unless the callback has started another one.
            if (mHttpHandler == ended)
                mDownloading = false;
        }
    }

    protected override void OnDestroyed() => Reset();

    private void Start(string method, string url, ResponseDelegate? callback, int timeout, bool retryOnce)
    {
        this.method = method;
        mUrl = url;
        mLastError = "";
        mDownloading = true;
        mRetryOnce = retryOnce;
        mTimeout = timeout;
        mCurrentCallback = callback;
        Send();
    }

    private void Send()
    {
        mHttpHandler?.Dispose();
        mHttpHandler = method != Post ? WebRequest.Get(mUrl)
            : postForm != null ? WebRequest.Post(mUrl, postForm)
            : WebRequest.Post(mUrl, Encoding.UTF8.GetBytes(postData), "application/json");
        mHttpHandler.TimeoutSeconds = Math.Max(1, mTimeout / 1000);
        mHttpHandler.Send();
    }
}
