/*
 * Sends JSON posts, downloads files and polls reachability, each as a routine on one component
 * that is created on first access. Every request ends in a result object passed to the handler
 * through Callbacks.Run, so callers learn of failures by code and not by exception. Post results
 * start as a network error and downloads that arrive start as success; ReadStatus then overwrites
 * either with the code and message found in the reply.
 */
using System.Collections;
using System.Globalization;
using System.Text;
using Engine.Application;
using Engine.Scene;
using Engine.Web;

namespace KXSDK.Common;

/// <summary>The HTTP client for the account and redeem services. Handlers are invoked on the main thread.</summary>
public class KXNetwork : StageBehaviour
{
    private const int PostTimeoutSeconds = 3;
    private const int DownloadTimeoutSeconds = 10;

    private static KXNetwork? instance;

    /// <summary>
    /// Drops the reference when the application ends, so that a later run in the same process
    /// creates a new component.
    /// </summary>
    static KXNetwork() => App.Ended += static () => instance = null;

    public static KXNetwork Instance => instance.OrNull() ?? (instance = new SceneObject("KXNetwork").Add<KXNetwork>());

    public static KXReachable Reachable => Device.Reachability switch
    {
        Reachability.Carrier => KXReachable.WWAN,
        Reachability.LocalNetwork => KXReachable.Wifi,
        _ => KXReachable.None,
    };

    /// <summary>
    /// The routines run on this component, so it must outlive scene changes for pending requests to
    /// reach their handlers.
    /// </summary>
    protected override void OnCreated() => SceneObject.KeepAcrossScenes();

    public void Post(string url, Dictionary<string, object?> content, Action<KXDataResult>? handler) => Post(url, content, null, handler);

    /// <summary>Posts the content as JSON. If the device is offline, the handler is invoked immediately with a network error.</summary>
    public void Post(string url, Dictionary<string, object?> content, Dictionary<string, object?>? headers, Action<KXDataResult>? handler)
    {
        // The offline case returns through the same handler, but before Post itself returns;
        // callers must be ready for that.
        if (Reachable == KXReachable.None)
            Callbacks.Run(handler, new KXDataResult { Code = KXCode.NET_Error, Message = KXMessage.NET_Error });
        else
            StartRoutine(PostCoroutine(url, content, headers, handler));
    }

    /// <summary>Downloads a file. Nothing is saved if the response is empty or is JSON with an error code.</summary>
    public void Download(string url, string path, Action<KXResult>? handler) => StartRoutine(DownloadCoroutine(url, path, handler));

    /// <summary>Invokes the handler once per second with the current reachability, whether or not it changed.</summary>
    public void ObserveReachable(Action<KXReachable> handler) => StartRoutine(ObserveCoroutine(handler));

    private static IEnumerator PostCoroutine(string url, Dictionary<string, object?> content,
        Dictionary<string, object?>? headers, Action<KXDataResult>? handler)
    {
        string text = KXJson.Write(content);
        Log.Info("\n请求参数: " + Secrets.Mask(text));
        // The result stays a network error unless the request succeeds and the reply parses as a
        // JSON object, so timeouts and malformed replies need no branch of their own.
        var result = new KXDataResult { Code = KXCode.NET_Error, Message = KXMessage.NET_Error };
        using WebRequest request = WebRequest.Post(url, Encoding.UTF8.GetBytes(text), "application/json");
        request.TimeoutSeconds = PostTimeoutSeconds;
        foreach (var (name, value) in headers ?? [])
            request.SetHeader(name, KXJson.Text(value) ?? "");
        yield return request.Send();

        string reply = request.Reply?.Text ?? "";
        Log.Info($"响应链接 : {Secrets.Mask(url)} 状态码 : {request.Status}");
        Log.Info("响应内容: " + Secrets.Mask(reply));
        if (request.Error.Length == 0 && KXJson.ReadObject(reply) is { } body)
        {
            // Replaces only what the reply contains: a body without "code" keeps the network error
            // code.
            ReadStatus(body, result);
            // Null if "data" is missing or is not a JSON object, for example an array; the code
            // and message still apply.
            result.Data = body.GetValueOrDefault("data") as Dictionary<string, object?>;
        }

        Callbacks.Run(handler, result);
    }

    private static IEnumerator DownloadCoroutine(string url, string path, Action<KXResult>? handler)
    {
        using WebRequest request = WebRequest.Get(url);
        request.TimeoutSeconds = DownloadTimeoutSeconds;
        yield return request.Send();

        Log.Info($"响应链接 : {Secrets.Mask(url)}状态码 : {request.Status}");
        // Only a request without an error has its reply saved, which is why Reply is taken as
        // non-null here.
        Callbacks.Run(handler, request.Error.Length == 0
            ? SaveDownload(request.Reply!, path)
            : new KXResult { Code = KXCode.NET_Error, Message = KXMessage.NET_Error });
    }

    private static IEnumerator ObserveCoroutine(Action<KXReachable> handler)
    {
        // Has no exit condition, so it runs as long as the routine does; each further observer
        // adds a loop. The first report comes after one second, not at once.
        while (true)
        {
            yield return Wait.Seconds(1);
            Callbacks.Run(handler, Reachable);
        }
    }

    private static KXResult SaveDownload(WebReply reply, string path)
    {
        string text = reply.Text;
        Log.Info("[HTTP] response : " + Secrets.Mask(text));
        if (reply.Bytes.Length == 0)
            return new KXResult { Code = KXCode.Unknown, Message = KXMessage.Unknown };
        var result = new KXResult { Code = KXCode.Success, Message = KXMessage.Success };
        // A service can answer a download with an error object instead of the file. Only text
        // enclosed in braces is parsed; other content counts as the file. A JSON file without a
        // "code" member keeps the success code and is saved.
        if (text.StartsWith('{') && text.EndsWith('}') && KXJson.ReadObject(text) is { } body)
            ReadStatus(body, result);
        if (!result.IsSuccess)
            return result;

        try
        {
            // A bare file name has an empty folder part, which CreateDirectory would reject with
            // an exception.
            if (Path.GetDirectoryName(path) is { Length: > 0 } folder)
                Directory.CreateDirectory(folder);
            File.WriteAllBytes(path, reply.Bytes);
            return result;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Only I/O and access errors become a result; other exceptions, such as for an invalid
            // path argument, leave this method.
            Log.Exception(e);
            return new KXResult { Code = KXCode.SYSTEM_ERROR, Message = e.Message };
        }
    }

    /// <summary>
    /// Copies the code and message into the result and leaves a field alone if its member is
    /// absent. The code may be a number or numeric text: "12" gives 12, while "abc" gives
    /// KXCode.Unknown.
    /// </summary>
    private static void ReadStatus(Dictionary<string, object?> body, KXResult result)
    {
        // A non-numeric code must not be treated as success.
        if (body.TryGetValue("code", out object? code))
            result.Code = int.TryParse(KXJson.Text(code), CultureInfo.InvariantCulture, out int number) ? number : KXCode.Unknown;
        if (body.TryGetValue("message", out object? message))
            result.Message = KXJson.Text(message);
    }
}
