using System.Text;
using Engine.Application;

/// <summary>Fetches the text at a URL on a background thread and calls back once on the main thread.</summary>
public class HttpWebHelper
{
    public const string ERROR_STRING = "[error]";

    private const float FirstPollSeconds = 0.1f, PollSeconds = 0.05f;

    private readonly Lock gate = new();
    private readonly string url;
    private readonly string? host;
    private readonly Action<string?, bool> contentCallBackAction;
    private string? result;

    private HttpWebHelper(string url, string? host, Action<string?, bool> callBack)
    {
        this.url = url;
        this.host = host;
        contentCallBackAction = callBack;
    }

    /// <summary>Starts the request. Returns null and does nothing without a URL or a callback.</summary>
    /// <param name="url">An HTTP or HTTPS URL.</param>
    /// <param name="host">Overrides the Host header and disables redirects.</param>
    /// <param name="callBack">Receives the text and true, or null and false.</param>
    public static HttpWebHelper? Create(string? url, string? host, Action<string?, bool>? callBack)
    {
        if (callBack == null || string.IsNullOrEmpty(url))
            return null;
        var helper = new HttpWebHelper(url, host, callBack);
        new Thread(helper.Read) { IsBackground = true, Name = "Web text" }.Start();
        helper.SchedulePoll(FirstPollSeconds);
        return helper;
    }

    private void SchedulePoll(float seconds) => Timer.DelayCall(Poll, seconds, unscaled: true);

    private void Poll()
    {
        string? result;
        lock (gate)
            result = this.result;
        if (result == null)
            SchedulePoll(PollSeconds);
        else if (result == ERROR_STRING)
            contentCallBackAction(null, false);
        else
            contentCallBackAction(result, true);
    }

    private void Read()
    {
        string result = ERROR_STRING;
        try
        {
            using var exchange = new HttpExchange(url);
            exchange.Send(host: host);
            var bytes = new MemoryStream();
            byte[] block = new byte[8192];
            while (exchange.Read(block) is > 0 and var count)
                bytes.Write(block, 0, count);
            bytes.Position = 0;
            using var reader = new StreamReader(bytes, Encoding.UTF8, detectEncodingFromByteOrderMarks: true);
            result = reader.ReadToEnd();
        }
        catch (Exception e) when (e is TransportException or IOException)
        {
            // An ordinary network failure: the callback reports it, so it is not logged.
        }
        catch (Exception e)
        {
            Log.Error(e.ToString());
        }

        lock (gate)
            this.result = result;
    }
}
