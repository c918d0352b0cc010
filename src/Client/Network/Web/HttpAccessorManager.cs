using Engine.Web;

namespace QUON.Common;

/// <summary>Runs web requests.</summary>
public class HttpAccessorManager : Singleton<HttpAccessorManager>
{
    private readonly List<(WebRequest Request, Action Ended)> running = [];

    public bool StartRequestGet(string url, Action<string, byte[]?, bool> callback, int timeout, bool retryOnce = false, object? postForm = null, bool checkRepeated = true)
    {
        WebRequest request = WebRequest.Get(url);
        request.TimeoutSeconds = Math.Max(1, timeout / 1000);
        running.Add((request.Send(), () =>
        {
            if (request.Error.Length == 0)
                callback(request.Reply!.Text, request.Reply.Bytes, true);
            else if (retryOnce)
                StartRequestGet(url, callback, timeout);
            else
                callback("[error] " + request.Error, null, false);
        }));
        return true;
    }

    public override void OnUpdate(float deltaTime)
    {
        foreach (var entry in running.Where(static entry => entry.Request.IsDone).ToArray())
        {
            running.Remove(entry);
            entry.Ended();
        }
    }
}
