using System.Globalization;
using System.Net;
using System.Text.Json;
using System.Text.Json.Nodes;
using Engine.Application;

namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// The store's blocking client of the mail service. No operation throws: a failure is logged and answered with null or false.
/// The <c>times</c> argument is the first attempt's number: 0 allows five attempts, -1 repeats until success or <see cref="Close"/>.
/// </summary>
internal sealed partial class HttpClient : WebRequestOwner
{
    public const string TAG = "HttpClient";
    /// <summary>The attempt number that repeats without a limit.</summary>
    public const int UntilAnswered = -1;

    private static long logDotIndex;

    private readonly MailController controller = MailController.getInstance();

    private delegate bool Attempt<T>(out T? result);

    /// <summary>The pause between the attempts of an unlimited call, once its first five have failed.</summary>
    public TimeSpan RetryPause { get; set; } = TimeSpan.FromSeconds(1);

    /// <summary>Aborts everything in flight. A closed client sends nothing.</summary>
    public override void Close() => StoreLog.Catch(TAG + ":Close(), err:", () =>
    {
        base.Close();
        CloseContentHandlers();
        Interlocked.Exchange(ref logDotIndex, 0);
    });

    /// <summary>The request of a command. The caller disposes it.</summary>
    public static MailWebRequest GetWebRequest(Dictionary<string, object?> parameter)
    {
        string command = CommandOf(parameter);
        string url = $"{ConfigManager.getConfig().getServerApiUrl()}/mail-service-client/{command}";
        string body = BuildQuery(parameter, bIsV1Command: true);
        MailWebRequest request = MailWebRequest.PostJson(url, body);
        request.Message.Headers.AcceptEncoding.ParseAdd(ConfigManager.sHttpMessageCompressSign_GZIP);
        StoreLog.Info($"HttpClient::BuildQuery-- [{command}]\n{url}\npostData:{body}");
        return request;
    }

    /// <summary>The parameters as a JSON body, or with false as a URL query.</summary>
    public static string BuildQuery(Dictionary<string, object?> parameters, bool bIsV1Command)
    {
        if (bIsV1Command)
            return MailJson.Write(parameters);
        return string.Join('&',
            from parameter in parameters
            where parameter.Key != ""
            from value in parameter.Value switch { string text => [text], IEnumerable<string> texts => texts, var other => [MailJson.Write(other)] }
            select $"{Uri.EscapeDataString(parameter.Key)}={Uri.EscapeDataString(value)}");
    }

    /// <summary>Unlike the other commands this one counts on from -1, so it makes at most six attempts.</summary>
    public MailResultCmdInit? initMailTime(Dictionary<string, object?> parameter, int times) =>
        Command(nameof(initMailTime), parameter, times, mayRepeatForever: false, text =>
        {
            LogDebug(() => "HttpClient::initMailTime over.");
            return ReadReply<MailResultCmdInit>(text);
        });

    public MailResultInitLsit? initMailList(Dictionary<string, object?> parameter, int times) =>
        Command(nameof(initMailList), parameter, times, mayRepeatForever: true, text =>
        {
            MailResultInitLsit? reply = ReadReply<MailResultInitLsit>(text);
            if (reply?.data is { Count: > 0 } mails)
                LogDebug(() => "HttpClient::initMailList | " + string.Join('|', mails.Keys));
            return reply;
        });

    public MailResultNewList? getNewMailList(Dictionary<string, object?> parameter, int times) =>
        CommandLoggingReply<MailResultNewList>(nameof(getNewMailList), parameter, times);

    public MailResultContent? getMailContent(Dictionary<string, object?> parameter, int times) =>
        CommandLoggingReply<MailResultContent>(nameof(getMailContent), parameter, times);

    public string? webRequestSync(Dictionary<string, object?> parameter, int times) =>
        Command(nameof(webRequestSync), parameter, times, mayRepeatForever: true, text => text, logsRequest: true);

    /// <summary>
    /// Sends a command from the web pool, then runs <paramref name="cb"/> on the mail pool with the reply, or with null when there was none.
    /// For a reply that cannot be read, <paramref name="onUnreadable"/> runs there instead, with null.
    /// </summary>
    public void HandleWebCall<T>(WaitCallback cb, Dictionary<string, object?> parameter, int times, WaitCallback? onUnreadable = null) where T : class =>
        RunOnWebPool(nameof(HandleWebCall), cb, onUnreadable, () =>
        {
            string? text = webRequestSync(parameter, times);
            T? reply = ReadReply<T>(text ?? "");
            LogDebug(() => $"HttpClient::[{CommandOf(parameter)}]->{text}");
            return reply;
        });

    /// <summary>Posts one event-log record. True when the endpoint accepted it.</summary>
    public bool HandleMessageDot(DotLogFormat sParam, int times) => Repeat(times, mayRepeatForever: true, (out bool accepted) =>
    {
        try
        {
            accepted = PostEvent(sParam);
            return true;
        }
        catch (Exception e)
        {
            LogEventFailure($"{TAG}::HandleMessageDot err:{e}");
            accepted = false;
            return false;
        }
    });

    public static string? UpLoadSign(string appId, string fileMd5, string time, string userId) => EncryptHelper.stringMD5(appId + fileMd5 + time + userId);

    /// <summary>Has no effect; files are uploaded through <see cref="ORVKStageMailSDK.UploadFileBytesForGame"/>.</summary>
    public void UploadLocalFile(string filePath, string fileContentType, string extra)
    {
    }

    private static string CommandOf(Dictionary<string, object?> parameter) => parameter.GetValueOrDefault("cmd") as string ?? "";

    /// <summary>Null for an empty text.</summary>
    private static T? ReadReply<T>(string text) => Json.ReadReceived<T>(text, JsonStyle.Members);

    private static void LogDebug(Func<string> line)
    {
        if (ORVKMailSDKLog.DEBUG)
            StoreLog.Info(line());
    }

    // Never copied to the event log: each failed post would cause another one.
    private static void LogEventFailure(string line) => ORVKMailSDKLog.LogError(line, showDebug: false, bDot: false);

    private T? CommandLoggingReply<T>(string name, Dictionary<string, object?> parameter, int times) =>
        Command(name, parameter, times, mayRepeatForever: true, text =>
        {
            LogDebug(() => $"HttpClient::{name} | {text}");
            return ReadReply<T>(text);
        });

    private T? Command<T>(
        string name, Dictionary<string, object?> parameter, int times, bool mayRepeatForever, Func<string, T?> parse, bool logsRequest = false)
    {
        int unreadable = 0;
        return Repeat(times, mayRepeatForever, (out T? reply) =>
        {
            reply = default;
            try
            {
                (HttpStatusCode status, string? text) = Exchange(GetWebRequest(parameter));
                if (text == null)
                {
                    StoreLog.Error($"{TAG}::{name} Failed{RequestInLog()} StatusCode:{status}");
                    return false;
                }

                reply = parse(text);
                return true;
            }
            catch (JsonException e)
            {
                StoreLog.Error($"{TAG}::{name}{RequestInLog()} err:{e}");
                // Give up at some point, because the service may never send a readable reply.
                return ++unreadable == ConfigManager.mHttpRequestRetry;
            }
            catch (Exception e)
            {
                StoreLog.Error($"{TAG}::{name}{RequestInLog()} err:{e}");
                return false;
            }
        });

        string RequestInLog() => logsRequest ? "--RequestParam:" + MailJson.Write(parameter) : "";
    }

    private T? Repeat<T>(int times, bool mayRepeatForever, Attempt<T> attempt)
    {
        bool isUnlimited = mayRepeatForever && times == UntilAnswered;
        for (long made = 1; !bClose; made++)
        {
            if (attempt(out T? result))
                return result;
            if (controller.CheckDestory() || !isUnlimited && times + made >= ConfigManager.mHttpRequestRetry)
                break;
            // A refused connection fails at once; without a pause an outage would keep a core busy and flood the log.
            if (isUnlimited && made >= ConfigManager.mHttpRequestRetry)
                Pause(RetryPause);
        }

        return default;
    }

    private void RunOnWebPool(string name, WaitCallback callback, WaitCallback? onFailure, Func<object?> work) =>
        StoreLog.Catch($"{TAG}::{name} err:", () => controller.mWebThread.QueueUserWorkItem(_ =>
        {
            try
            {
                controller.mMailThread.QueueUserWorkItem(callback, work());
            }
            catch (Exception e)
            {
                StoreLog.Error($"{TAG}::{name}--webTask err:{e}");
                if (onFailure != null)
                    controller.mMailThread.QueueUserWorkItem(onFailure, null);
            }
        }, null));

    private bool PostEvent(DotLogFormat record)
    {
        record.mLogIndex = Interlocked.Increment(ref logDotIndex);
        string body = MailJson.Write(new Dictionary<string, object?>
        {
            ["tag"] = record.mLogTag,
            ["appId"] = controller.appId,
            ["serverId"] = controller.serverId.ToString(CultureInfo.InvariantCulture),
            ["userId"] = controller.RoleIdText,
            ["pf"] = OperatingSystem.IsAndroid() ? "android" : OperatingSystem.IsIOS() ? "ios" : "pc",
            ["sdkVersion"] = ORVKBuildConfig.VERSION_CODE,
            ["logdotIndex"] = record.mLogIndex,
            ["dateTime"] = Time.UtcNow.ToLocalTime().ToString("yyyy-MM-dd HH:mm:ss:fff", CultureInfo.InvariantCulture),
            ["param"] = record,
        });
        StoreLog.Info("HttpClient::HandleMessageDot param:" + body);

        (HttpStatusCode status, string? text) = Exchange(MailWebRequest.PostJson(ConfigManager.sDotURL, body));
        if (text == null)
        {
            LogEventFailure($"HttpClient::HandleMessageDot Failed StatusCode:{status}");
            return false;
        }

        StoreLog.Info("HttpClient::HandleMessageDot theRes:" + text);
        if (text != "" && Json.ParseReceived(text) is JsonObject reply && reply["message"]?.ToString() == "success")
            return true;
        LogEventFailure($"HttpClient::HandleMessageDot failed:{text}, logContent-{record.mLogTag}:{record.mLogInfo}");
        return false;
    }
}
