/*
 * Answers list, time and content queries from the snapshot that a mailbox gives, newest first. The
 * filters keep that order, and both paging and the initial load rely on it when they cut the list
 * with Take. Lists go through ToWire, which may blank the content of a mail with a content id;
 * Contents then delivers the text by id.
 */
namespace Services.Mail;

/// <summary>The commands that only read a mailbox. Each returns the "data" of its reply.</summary>
internal sealed class MailQueries(MailService service)
{
    private const int MaxInitialMails = 100;

    public object Page(MailRequest request) => Page(request, lockedOnly: false);

    public object LockedPage(MailRequest request) => Page(request, lockedOnly: true);

    public object Updated(MailRequest request)
    {
        UpdatedParam param = request.Read<UpdatedParam>();
        Mailbox mailbox = service.Mailbox(request.RoleId);
        // Given ids win over FromTime, and an empty array yields an empty list. Find returns null
        // for an unknown id, and OfType drops it.
        IEnumerable<MailRecord> mails = param.MailIdArray?.Select(mailbox.Find).OfType<MailRecord>()
            ?? mailbox.Mails.Where(mail => mail.UpdateTime >= param.FromTime);
        return List(mails, param.NeedMailContent);
    }

    public object Times(MailRequest request) =>
        new { mailIdTimeMap = Recent(request).ToDictionary(mail => mail.MailId, mail => new { mail.CreateTime, mail.UpdateTime }) };

    /// <summary>
    /// The snapshot starts with the newest mail, so the limit cuts off the oldest ones.
    /// </summary>
    public object Initial(MailRequest request) => Recent(request).Take(MaxInitialMails).ToDictionary(mail => mail.MailId, mail => mail.ToWire());

    // The live client asks by mail id, the local store by content id.
    public object Contents(MailRequest request)
    {
        Mailbox mailbox = service.Mailbox(request.RoleId);
        var contents = new Dictionary<string, string>();
        foreach (string id in request.Read<ContentParam>().MailContentIdList ?? [])
        {
            // The content id is tried before the mail id. An omitted or unknown id gets no entry,
            // not an empty text.
            if (service.OmitContent?.Invoke(id) != true && (mailbox.FindByContentId(id) ?? mailbox.Find(id)) is { } mail)
                contents[id] = mail.WireContent;
        }

        return contents;
    }

    private object Page(MailRequest request, bool lockedOnly)
    {
        PageParam param = request.Read<PageParam>();
        // The locked page may include sent copies, while the ordinary page shows inbox mails only.
        IEnumerable<MailRecord> mails = service.Mailbox(request.RoleId).Mails
            .Where(mail => lockedOnly ? mail.IsLock : mail.IsInInbox && !(param.FilterLockMail && mail.IsLock))
            .Where(mail => param.TypeList is null or [] || param.TypeList.Contains(mail.MailType));
        // Reversing makes Take pick the mails next to FromTime. With create times 10, 20, 30 and
        // 40, FromTime 20 and Count 1, order 1 returns 30 and any other order returns 10. The
        // bounds are strict, so the mail at FromTime is not repeated.
        mails = param.Order == 1
            ? mails.Where(mail => mail.CreateTime > param.FromTime).Reverse()
            : mails.Where(mail => param.FromTime <= 0 || mail.CreateTime < param.FromTime);
        return List(mails.Take(param.Count), param.NeedMailContent);
    }

    private IEnumerable<MailRecord> Recent(MailRequest request)
    {
        long span = request.Read<RecentParam>().TimeBeforeNow;
        // A span of 0, or none in the request, means no lower limit.
        long since = span == 0 ? long.MinValue : Mailbox.Now - span;
        return service.Mailbox(request.RoleId).Mails.Where(mail => mail.CreateTime >= since);
    }

    private static object List(IEnumerable<MailRecord> mails, bool needContent) => new { mailList = mails.Select(mail => mail.ToWire(needContent)).ToList() };

    private sealed record PageParam(int[]? TypeList, bool NeedMailContent, long FromTime, int Order, int Count, bool FilterLockMail);

    private sealed record UpdatedParam(string[]? MailIdArray, long FromTime, bool NeedMailContent);

    private sealed record RecentParam(long TimeBeforeNow);

    private sealed record ContentParam(string[]? MailContentIdList);
}
