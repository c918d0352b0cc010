using Engine.Web;

namespace QUON.Common;

/// <summary>Runs web requests.</summary>
public class HttpAccessorManager : Singleton<HttpAccessorManager>
{
    private readonly List<(WebRequest Request, Action<string, byte[]?, bool> CallBack)> running = [];

    public bool StartRequestGet(string url, Action<string, byte[]?, bool> callback, int timeout, bool retryOnce = false, object? postForm = null, bool checkRepeated = true)
    {
        WebRequest request = WebRequest.Get(url);
        request.TimeoutSeconds = Math.Max(1, timeout / 1000);
        running.Add((request.Send(), callback));
        return true;
    }

    public override void OnUpdate(float deltaTime)
    {
        foreach (var (request, callBack) in running.Where(entry => entry.Request.IsDone).ToArray())
        {
            running.Remove((request, callBack));
            callBack(request.Error.Length == 0 ? request.Reply!.Text : "[error] " + request.Error, request.Reply?.Bytes, request.Error.Length == 0);
        }
    }
}
