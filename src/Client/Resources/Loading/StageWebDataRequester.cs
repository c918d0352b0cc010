using Engine.Assets;
using Engine.Web;

namespace BrennAsset;

/// <summary>One web request for the bytes of a file or for a bundle.</summary>
public sealed class StageWebDataRequester : IDisposable
{
    private WebRequest? webRequest;
    private bool isBundle;

    public string URL { get; private set; } = "";

    public void SendRequest(string url, int timeout) => Send(url, timeout, isBundle: false);

    public void SendRequestAssetBundle(string url, int timeout) => Send(url, timeout, isBundle: true);

    public bool IsDone() => webRequest?.IsDone == true;

    public float Progress() => webRequest?.Progress ?? 0;

    public bool HasError() => webRequest?.Error is { Length: > 0 };

    public string GetError() => $"URL : {URL} Error : {webRequest?.Error}";

    public byte[]? GetData() => IsDone() ? webRequest!.Reply?.Bytes : null;

    public string? GetText() => IsDone() ? webRequest!.Reply?.Text : null;

    public Bundle? GetAssetBundle() => isBundle && GetData() is { } data ? Bundle.Open(data) : null;

    public void Dispose()
    {
        webRequest?.Dispose();
        webRequest = null;
    }

    private void Send(string url, int timeout, bool isBundle)
    {
        if (webRequest != null)
            return;
        (URL, this.isBundle) = (url, isBundle);
        webRequest = WebRequest.Get(url);
        webRequest.TimeoutSeconds = timeout;
        webRequest.Send();
    }
}
