using Engine.Assets;
using Engine.Web;

namespace BrennAsset;

/// <summary>One web request for the bytes of a file or for a bundle.</summary>
public sealed class StageWebDataRequester : IDisposable
{
    private WebRequest? _webRequest;
    private bool _isBundle;

    public string URL { get; private set; } = "";

    public void SendRequest(string url, int timeout) => Send(url, timeout, isBundle: false);

    public void SendRequestAssetBundle(string url, int timeout) => Send(url, timeout, isBundle: true);

    public bool IsDone() => _webRequest?.IsDone == true;

    public float Progress() => _webRequest?.Progress ?? 0;

    public bool HasError() => _webRequest?.Error is { Length: > 0 };

    public string GetError() => $"URL : {URL} Error : {_webRequest?.Error}";

    public byte[]? GetData() => IsDone() ? _webRequest!.Reply?.Bytes : null;

    public string? GetText() => IsDone() ? _webRequest!.Reply?.Text : null;

    public Bundle? GetAssetBundle() => _isBundle && GetData() is { } data ? Bundle.Open(data) : null;

    public void Dispose()
    {
        _webRequest?.Dispose();
        _webRequest = null;
    }

    private void Send(string url, int timeout, bool isBundle)
    {
        if (_webRequest != null)
            return;
        (URL, _isBundle) = (url, isBundle);
        _webRequest = WebRequest.Get(url);
        _webRequest.TimeoutSeconds = timeout;
        _webRequest.Send();
    }
}
