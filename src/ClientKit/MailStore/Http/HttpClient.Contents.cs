using Package.Runtime.MiniRunTime;

namespace Plugins.ORVKStageMailSDK;

internal sealed partial class HttpClient
{
    private readonly HashSet<CDNContentHandler> contentHandlers = [];

    /// <summary>Asks the mail service for contents, then the content network for those it left out. Null for an empty list.</summary>
    public MailResultContent? getMailsContentSync(List<string>? mailContentIds)
    {
        if (mailContentIds is not { Count: > 0 })
            return null;
        MailResultContent? result = null;
        StoreLog.Catch(TAG + "::getMailsContent err:", () =>
        {
            result = AskService(nameof(getMailsContentSync), mailContentIds);
            AddFromContentNetwork(nameof(getMailsContentSync), mailContentIds, result);
        });
        return result;
    }

    /// <summary>Fetches on the web pool, then runs <paramref name="cb"/> on the mail pool; after an exception <paramref name="onFailure"/> instead.</summary>
    public void getMailsContentAsync(WaitCallback cb, List<string> mailContentIds, WaitCallback? onFailure = null) =>
        RunOnWebPool("HandleWebCDNCall", cb, onFailure, () =>
        {
            MailResultContent result = AskService(nameof(getMailsContentAsync), mailContentIds);
            AddFromContentNetwork(nameof(getMailsContentAsync), mailContentIds, result);
            return result;
        });

    private MailResultContent AskService(string caller, List<string> contentIds)
    {
        Dictionary<string, object?> request = MailControllerMini.getInstance().getCommonParameterByCmd(ORVKSDKConstant.CMD_GET_MAIL_CONTENT);
        request["param"] = new Dictionary<string, object?> { ["mailContentIdList"] = contentIds.Distinct().ToArray() };
        MailResultContent? reply = getMailContent(request, 0);
        if (reply?.retCode != MailController.RETURN_CODE_SUCCESS)
        {
            StoreLog.Error($"{TAG}:{caller} {ORVKSDKConstant.CMD_GET_MAIL_CONTENT} is failed--result={MailJson.Write(reply)}, "
                + $"mailContentIdList:{MailJson.Write(contentIds)}");
            reply = new MailResultContent();
        }

        // Null means that the service lacks the text; the content network may have it.
        reply.data = reply.data?.Where(content => content.Value != null).ToDictionary() ?? [];
        return reply;
    }

    private void AddFromContentNetwork(string caller, List<string> contentIds, MailResultContent result)
    {
        List<string> wanted = [.. contentIds.Except(result.data!.Keys)];
        if (wanted.Count == 0)
            return;
        if (GetContentFromCDN(wanted) is not { Count: > 0 } contents)
        {
            StoreLog.Error($"{TAG}:{caller}-GetContentFromCDN 获取正文失败, 正文id:{MailJson.Write(wanted)}");
            return;
        }

        result.retCode = MailController.RETURN_CODE_SUCCESS;
        foreach ((string contentId, string content) in contents)
            result.data.Add(contentId, content);
        if (contents.Count < wanted.Count)
            StoreLog.Error($"{TAG}:{caller}-GetContentFromCDN 未获取到正文的正文id:{MailJson.Write(wanted.Except(contents.Keys).ToArray())}");
    }

    private Dictionary<string, string>? GetContentFromCDN(List<string> contentIds)
    {
        if (ConfigManager.getConfig().cdnContent == 1 || bClose)
            return null;
        if (contentIds.Count > CDNContentHandler.MinCDNHandleCountPerThread)
            return FetchInParallel(contentIds);

        var contents = new Dictionary<string, string>();
        foreach (string contentId in contentIds.TakeWhile(_ => !bClose))
        {
            if (DownloadContent(contentId, TAG + "::GetContentFromCDN", out _) is { Length: > 0 } content)
                contents.Add(contentId, content);
        }

        return contents;
    }

    private Dictionary<string, string> FetchInParallel(List<string> contentIds)
    {
        var handler = new CDNContentHandler();
        lock (contentHandlers)
        {
            contentHandlers.Add(handler);
            if (bClose)
                handler.Close();
        }

        Dictionary<string, string> contents = handler.MultipleThreadGetContentFromCDN(contentIds);
        lock (contentHandlers)
            contentHandlers.Remove(handler);
        return contents;
    }

    private void CloseContentHandlers()
    {
        lock (contentHandlers)
        {
            foreach (CDNContentHandler handler in contentHandlers)
                handler.Close();
        }
    }
}
