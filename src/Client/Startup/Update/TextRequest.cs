using QUON.Common;

namespace QUON.HotUpdate;

/// <summary>One text on its way from an address.</summary>
internal sealed class TextRequest
{
    private const int TimeOutMilliseconds = 10000;

    private TextRequest() { }

    /// <summary>Null until it is there.</summary>
    public string? Text { get; private set; }

    /// <summary>Why it will never be there; else empty.</summary>
    public string Error { get; private set; } = "";

    public bool IsDone => Text != null || Error.Length > 0;

    public static TextRequest Start(string url, bool retryOnce)
    {
        var request = new TextRequest();
        if (!HttpAccessorManager.Instance.StartRequestGet(url, request.Take, TimeOutMilliseconds, retryOnce))
            request.Error = $"[error] The request could not be started: {url}";
        return request;
    }

    private void Take(string text, byte[]? bytes, bool ok)
    {
        if (ok)
            Text = text;
        else
            Error = text;
    }
}
