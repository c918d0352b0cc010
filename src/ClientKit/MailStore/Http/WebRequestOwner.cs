using System.Net;

namespace Plugins.ORVKStageMailSDK;

/// <summary>Sends blocking requests and tracks those in flight, so that closing can abort them.</summary>
internal abstract class WebRequestOwner
{
    private readonly HashSet<MailWebRequest> inFlight = [];
    private volatile bool isClosed;

    public bool bClose => isClosed;

    /// <summary>Aborts the requests in flight and every later one.</summary>
    public virtual void Close()
    {
        lock (inFlight)
        {
            isClosed = true;
            foreach (MailWebRequest request in inFlight)
                request.Abort();
            inFlight.Clear();
            Monitor.PulseAll(inFlight);
        }
    }

    public void AddWebRequest(MailWebRequest? request)
    {
        if (request == null)
            return;
        lock (inFlight)
        {
            if (isClosed)
                request.Abort();
            else
                inFlight.Add(request);
        }
    }

    public void RemoveWebRequest(MailWebRequest? request, HttpResponseMessage? response)
    {
        if (request == null)
            return;
        StoreLog.Catch("HttpClient:RemoveWebRequest, err:", () =>
        {
            lock (inFlight)
                inFlight.Remove(request);
            response?.Dispose();
            request.Dispose();
        });
    }

    /// <summary>The text is null unless the status is 200. Throws when the exchange fails.</summary>
    protected (HttpStatusCode Status, string? Text) Exchange(MailWebRequest request)
    {
        HttpResponseMessage? response = null;
        try
        {
            AddWebRequest(request);
            response = request.GetResponse();
            return (response.StatusCode, response.StatusCode == HttpStatusCode.OK ? MailWebRequest.ReadText(response) : null);
        }
        finally
        {
            RemoveWebRequest(request, response);
        }
    }

    /// <summary>Downloads one content from the content network; "" when that fails.</summary>
    /// <param name="contentId">Comes from the service, so it is escaped.</param>
    /// <param name="caller">Begins the error lines.</param>
    /// <param name="answered">False when the exchange itself failed.</param>
    protected string DownloadContent(string contentId, string caller, out bool answered)
    {
        try
        {
            string path = Uri.EscapeDataString($"{contentId}_mail_{MailController.getInstance().appId}").Replace("%2F", "/");
            (HttpStatusCode status, string? text) = Exchange(new MailWebRequest(HttpMethod.Get, $"{ConfigManager.sContentCDNURL}/{path}"));
            if (text == null)
                StoreLog.Error($"{caller} Failed contentId:{contentId} StatusCode:{status}");
            answered = true;
            return text ?? "";
        }
        catch (Exception e)
        {
            StoreLog.Error($"{caller} contentId:{contentId} err:{e}");
            answered = false;
            return "";
        }
    }

    /// <summary>Sleeps; closing cuts it short.</summary>
    protected void Pause(TimeSpan time)
    {
        lock (inFlight)
        {
            if (!isClosed)
                Monitor.Wait(inFlight, time);
        }
    }
}
