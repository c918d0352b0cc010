using QUON.Common;

namespace QUON.HotUpdate;

/// <summary>A GET request for text that the caller polls.</summary>
internal sealed class TextRequest
{
    private const int TimeOutMilliseconds = 10000, MaxBytes = 1 << 20;

    private bool canRetry;

    private TextRequest(string url, bool retryOnce) => (Url, canRetry) = (url, retryOnce);

    public string Url { get; }

    /// <summary>The response text; null until the request succeeds.</summary>
    public string? Text { get; private set; }

    /// <summary>Why the request failed; empty otherwise.</summary>
    public string Error { get; private set; } = "";

    public bool IsDone => Text != null || Error.Length > 0;

    public static TextRequest Start(string url, bool retryOnce)
    {
        var request = new TextRequest(url, retryOnce);
        request.Send();
        return request;
    }

    private void Send()
    {
        // The retry is not left to the accessor, because the player must hear of the first failure.
        if (!HttpAccessorManager.Instance.StartTextRequest(Url, OnResponse, TimeOutMilliseconds, MaxBytes))
            Error = $"[error] The request could not be started: {Url}";
    }

    private void OnResponse(string text, byte[]? bytes, bool ok)
    {
        if (ok)
        {
            Text = text;
        }
        else if (canRetry)
        {
            canRetry = false;
            UpdateUIController.ShowRetry();
            Send();
        }
        else
        {
            Error = text;
        }
    }
}
