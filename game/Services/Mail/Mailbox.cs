namespace Services.Mail;

/// <summary>The mails of one role, sent copies included. Thread-safe. Changes made here push nothing: see <see cref="MailService.Deliver"/>.</summary>
public sealed class Mailbox(long roleId)
{
    private readonly Lock gate = new();
    private readonly Dictionary<string, MailRecord> mails = [];
    private readonly Dictionary<string, string> mailIdsByContentId = [];
    private long lastCreateTime;
    private int lastNumber;

    public long RoleId => roleId;

    /// <summary>A snapshot, newest first.</summary>
    public IReadOnlyList<MailRecord> Mails
    {
        get
        {
            lock (gate)
                return [.. mails.Values.OrderByDescending(mail => mail.CreateTime)];
        }
    }

    internal static long Now => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();

    /// <summary>The mail with this id, or null.</summary>
    public MailRecord? Find(string mailId)
    {
        lock (gate)
            return mails.GetValueOrDefault(mailId);
    }

    /// <summary>Stores a mail, replacing one with the same id. Fills in the id, the receiver and the times where they are empty or 0.</summary>
    /// <returns>The mail as stored.</returns>
    public MailRecord Add(MailRecord mail)
    {
        lock (gate)
        {
            // Clients page by create time, so no two mails may share one.
            long createTime = mail.CreateTime != 0 ? mail.CreateTime : lastCreateTime = Math.Max(Now, lastCreateTime + 1);
            return Store(mail with
            {
                MailId = mail.MailId != "" ? mail.MailId : $"{roleId}-{++lastNumber}{(mail.IsInInbox ? "" : "-sent")}",
                ToRoleId = mail.ToRoleId == 0 && mail.IsInInbox ? roleId : mail.ToRoleId,
                CreateTime = createTime,
                UpdateTime = mail.UpdateTime != 0 ? mail.UpdateTime : createTime,
            });
        }
    }

    /// <summary>
    /// Adds <paramref name="count"/> unread mails "m0", "m1", … of type 1 with an inline content, one second apart and all in the past, "m0" the oldest.
    /// </summary>
    /// <param name="customize">Changes a mail, given its index, before it is stored.</param>
    public IReadOnlyList<MailRecord> Fill(int count, Func<MailRecord, int, MailRecord>? customize = null)
    {
        long oldest = Now - (count + 1) * 1000L;
        var added = new List<MailRecord>(count);
        for (int i = 0; i < count; i++)
        {
            var mail = new MailRecord { MailId = $"m{i}", FromRoleId = 1, Title = $"Title {i}", Content = $"Content {i}", CreateTime = oldest + i * 1000L };
            added.Add(Add(customize?.Invoke(mail, i) ?? mail));
        }

        return added;
    }

    /// <summary>Changes a mail and raises its update time.</summary>
    /// <returns>The changed mail; null when the id is unknown or the change made no difference.</returns>
    public MailRecord? Change(string mailId, Func<MailRecord, MailRecord> change)
    {
        lock (gate)
        {
            if (!mails.TryGetValue(mailId, out MailRecord? old))
                return null;
            MailRecord changed = change(old);
            return changed == old ? null : Store(changed with { UpdateTime = Math.Max(Now, old.UpdateTime + 1) });
        }
    }

    public bool Remove(string mailId)
    {
        lock (gate)
            return mails.Remove(mailId);
    }

    public void Clear()
    {
        lock (gate)
            mails.Clear();
    }

    internal MailRecord? FindByContentId(string contentId)
    {
        lock (gate)
            return mailIdsByContentId.TryGetValue(contentId, out string? mailId) && Find(mailId) is { } mail && mail.ContentId == contentId ? mail : null;
    }

    private MailRecord Store(MailRecord mail)
    {
        if (mail.ContentId != "")
            mailIdsByContentId[mail.ContentId] = mail.MailId;
        return mails[mail.MailId] = mail;
    }
}
