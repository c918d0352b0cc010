using QUON.Common;

namespace QUON.HotUpdate;

/// <summary>A GET request for text that the caller polls.</summary>
internal sealed class TextRequest
{
    private const int TimeOutMilliseconds = 10000, MaxBytes = 1 << 20;

    private TextRequest() { }

    /// <summary>The response text; null until the request succeeds.</summary>
    public string? Text { get; private set; }

    /// <summary>Why the request failed; empty otherwise.</summary>
    public string Error { get; private set; } = "";

    public bool IsDone => Text != null || Error.Length > 0;

    public static TextRequest Start(string url, bool retryOnce)
    {
        var request = new TextRequest();
        if (!HttpAccessorManager.Instance.StartTextRequest(url, request.OnResponse, TimeOutMilliseconds, retryOnce, MaxBytes))
            request.Error = $"[error] The request could not be started: {url}";
        return request;
    }

    private void OnResponse(string text, byte[]? bytes, bool ok)
    {
        if (ok)
            Text = text;
        else
            Error = text;
    }
}
