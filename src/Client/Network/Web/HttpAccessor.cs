using System.Text;
using Engine.Application;
using Engine.Scene;
using Engine.Web;

/// <summary>Runs one web request at a time and invokes its callback once, on the main thread.</summary>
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

    /// <summary>Receives the response as text and bytes. On failure the text is the error and the bytes are null.</summary>
    public delegate void ResponseDelegate(string responseStr, byte[]? reponseData, bool requestSuc);

    /// <summary>Result codes for game code; the accessor doesn't use them.</summary>
    public static class THTTPCode
    {
        public const int SUCCESS = 1;
        public const int err_CreateHandle = -301;
        public const int err_TimeOut = -302;
        public const int err_Other = -399;
    }

    /// <summary>True when no request is running.</summary>
    public bool HttpEnd => !mDownloading;

    /// <summary>The error of the last request; empty when it succeeded or had no callback.</summary>
    public string LastError => mLastError;

    /// <summary>The longest response that the next request accepts; 0 means no limit.</summary>
    internal long MaxBytes { get; set; }

    /// <summary>Starts a GET, replacing any other request. Returns false when the URL is empty or already loading.</summary>
    /// <param name="url">An HTTP or file URL.</param>
    /// <param name="callback">Invoked once, on the main thread.</param>
    /// <param name="timeout">In milliseconds, rounded down to whole seconds and at least one second.</param>
    /// <param name="retryOnce">Whether to retry once after a failure.</param>
    /// <param name="postForm">Not sent by the GET; stored for a later POST without a body.</param>
    public bool StartRequestGet(string? url, ResponseDelegate? callback, int timeout, bool retryOnce = false, WebForm? postForm = null)
    {
        if (IsLoading(url))
            return false;
        this.postForm = postForm;
        Start("GET", url!, callback, timeout, retryOnce);
        return true;
    }

    /// <summary>Starts a POST with a JSON body. Returns false when the URL is empty or already loading.</summary>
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

    /// <summary>Whether the running request loads this URL, ignoring both queries. Always true for an empty URL.</summary>
    public bool IsLoading(string? url) => string.IsNullOrEmpty(url) || (mDownloading && mUrl.Split('?')[0] == url.Split('?')[0]);

    /// <summary>Cancels the request without invoking its callback.</summary>
    public void Reset()
    {
        mUrl = "";
        mDownloading = false;
        mTimeout = DefaultTimeout;
        mCurrentCallback = null;
        mRetryOnce = false;
        postForm = null;
        MaxBytes = 0;
        mHttpHandler?.Dispose();
        mHttpHandler = null;
    }

    protected override void OnFrame()
    {
        if (!mDownloading || mHttpHandler is not { IsDone: true } ended)
            return;
        // The service has moved and hasn't taken the POST. 302 and 303 may come after it has.
        string error = method == Post && ended is { Error: "", Status: 301 or 307 or 308 } ? $"HTTP {ended.Status}" : ended.Error;
        bool succeeded = error.Length == 0;
        if (!succeeded)
            Log.Warning($"{error} -- {Secrets.Mask(mUrl)}");
        if (!succeeded && mRetryOnce && mCurrentCallback != null)
        {
            mRetryOnce = false;
            Send();
            return;
        }

        (string text, byte[]? bytes) = succeeded ? (ended.Reply!.Text, ended.Reply.Bytes) : ("[error] " + error, null);
        if (!succeeded && mCurrentCallback != null)
            mLastError = text;
        mRetryOnce = false;
        // The accessor counts as loading its URL until the callback has returned.
        Callbacks.RunOnce(ref mCurrentCallback, (text, bytes), static (callback, reply) => callback(reply.text, reply.bytes, reply.bytes != null));
        // The callback may have started another request.
        if (mHttpHandler == ended)
            mDownloading = false;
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
        mHttpHandler.MaxBytes = MaxBytes;
        mHttpHandler.Send();
    }
}
