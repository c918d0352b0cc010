using System.Globalization;
using System.Net;
using System.Reflection;
using System.Text;
using Engine.Application;
using WebRequest = Engine.Web.WebRequest;

namespace Plugins.OrvkUtilSDK;

/// <summary>
/// Posts JSON to the client-kit services with limited concurrency. Call it on the main thread; the tasks complete there. Failures don't throw:
/// the result is the response body and code 1 for status 200, otherwise code 0 with the body or an error message.
/// </summary>
public static class HttpHelper
{
    /// <summary>The maximum number of concurrent requests. Further ones wait for a free slot.</summary>
    public static int MAX_HTTP_COUNT = 5;

    /// <summary>The number of requests in flight.</summary>
    public static int CURR_HTTP_COUNT;

    private const string TAG = "[UtilSDK] [HttpHelper]";
    private const float SlotPollSeconds = 0.1f;
    private const int TimeoutSeconds = 60;

    static HttpHelper() => App.Ended += static () => CURR_HTTP_COUNT = 0;

    public enum ContentType
    {
        Json = 0,
    }

    /// <summary>
    /// Posts a string to <paramref name="uri"/> + <paramref name="query"/>, concatenated without a separator. If <paramref name="urls"/> isn't empty,
    /// its entries replace <paramref name="uri"/> and are tried in order until one succeeds.
    /// </summary>
    public static Task<(string text, int code)> PostAsync(string? uri, string? query, string? content, ContentType contentType, string[]? urls) =>
        PostText(uri, query, content, urls, CancellationToken.None);

    /// <summary>Posts <paramref name="content"/> as JSON, with the public fields of <paramref name="query"/> as the query string.</summary>
    public static Task<(string text, int code)> PostAsync(string? uri, object? query, object? content, ContentType contentType, string[]? urls)
    {
        string body = "";
        if (content != null && contentType == ContentType.Json)
        {
            try
            {
                body = Json.Write(content, JsonStyle.Members);
            }
            catch (Exception e)
            {
                UtilSDKV2Log.Error(TAG, e.ToString());
            }
        }

        return PostAsync(uri, query == null ? "" : BuildQuery(query, json: false), body, contentType, urls);
    }

    public static Task<(string text, int code)> PostAsyncString(string? uri, object? query, object? content, ContentType contentType, string[]? urls) =>
        PostAsync(uri, query, content, contentType, urls);

    public static Task<(string text, int code)> PostAsyncWithContent(string? uri, object? content, string[]? urls) =>
        PostAsync(uri, (object?)null, content, ContentType.Json, urls);

    public static Task<(string text, int code)> PostAsyncWithContentString(string? uri, object? content, string[]? urls) =>
        PostAsyncWithContent(uri, content, urls);

    public static Task<(string text, int code)> PostAsyncWithQuery(string? uri, object? query, string[]? urls) =>
        PostAsync(uri, query, (object?)null, ContentType.Json, urls);

    public static Task<(string text, int code)> PostAsyncWithQueryString(string? uri, object? query, string[]? urls) =>
        PostAsyncWithQuery(uri, query, urls);

    /// <summary>
    /// Cancelling <paramref name="abandon"/> cancels the task and frees the post's slot. A request that is already on the network
    /// is not aborted, so the service still carries it out.
    /// </summary>
    internal static async Task<(string text, int code)> PostText(string? uri, string? query, string? content, string[]? urls, CancellationToken abandon)
    {
        while (CURR_HTTP_COUNT >= MAX_HTTP_COUNT)
            await Await.Seconds(SlotPollSeconds, abandon);
        CURR_HTTP_COUNT++;

        Attempt attempt = default;
        try
        {
            int next = -1;
            if (urls is { Length: > 0 })
                (uri, next) = (urls[0], 1);
            attempt = await Send(uri + query, content).WaitAsync(abandon);
            while (attempt.ShouldTryNextUrl && next >= 0 && next < urls!.Length)
            {
                uri = urls[next++];
                UtilSDKV2Log.Warn(TAG, "retry next url:" + uri);
                attempt = await Send(uri + query, content).WaitAsync(abandon);
            }
        }
        finally
        {
            ReleaseSlot(attempt.Failure);
        }

        if (UtilSDKV2Log.IsLogEnabled)
            UtilSDKV2Log.Log(TAG, Secrets.Mask($"url:{uri}{query},content\n:{content}, \nresponse:\n{attempt.Text}"));
        return attempt.Failure == null ? (attempt.Text, attempt.Status == HttpStatusCode.OK ? 1 : 0) : (attempt.Failure.Message, 0);
    }

    /// <summary>Formats an object's public fields, including static ones, as a query string, or serializes the object as JSON.</summary>
    internal static string BuildQuery(object queryObj, bool json)
    {
        if (json)
            return Json.Write(queryObj, JsonStyle.Members);
        return string.Join('&', queryObj.GetType().GetFields().OrderBy(field => field.MetadataToken).Select(field =>
        {
            string name = field.GetCustomAttribute<JsonPropertyAttribute>()?.PropertyName ?? field.Name;
            string value = Convert.ToString(field.GetValue(queryObj), CultureInfo.InvariantCulture) ?? "";
            return name + "=" + Uri.EscapeDataString(value);
        }));
    }

    private static async Task<Attempt> Send(string url, string? content)
    {
        try
        {
            // Throws UriFormatException for a malformed URL. That is the caller's mistake, so no fallback URL is tried.
            _ = new Uri(url);
            using WebRequest request = WebRequest.Post(url, Encoding.UTF8.GetBytes(content!));
            request.TimeoutSeconds = TimeoutSeconds;
            request.SetHeader("Content-Type", "application/json;charset=utf-8");
            request.SetHeader("Client-Platform", "PC");
            await request.Send().Task;
            if (request.Error.Length > 0)
                throw new HttpRequestException(request.Error);
            return new Attempt((HttpStatusCode)request.Status, request.Reply?.Text ?? "", null);
        }
        catch (Exception e)
        {
            return new Attempt(HttpStatusCode.OK, "", e.InnerException ?? e);
        }
    }

    private static void ReleaseSlot(Exception? failure)
    {
        if (failure != null)
            UtilSDKV2Log.Error(TAG, failure.ToString());
        CURR_HTTP_COUNT--;
        if (CURR_HTTP_COUNT < 0)
            UtilSDKV2Log.Error(TAG, "WHY CURR_HTTP_COUNT < 0 ???");
    }

    private readonly record struct Attempt(HttpStatusCode Status, string Text, Exception? Failure)
    {
        /// <summary>True if the network or the server failed, so that the next URL is worth trying.</summary>
        public bool ShouldTryNextUrl => Failure is HttpRequestException || Status != HttpStatusCode.OK;
    }
}
