/*
 * Builds mails from a letter and delivers one copy to the sender and one to each receiver through
 * the service, which stores and pushes them. A statistics mail takes the same path, with poll data
 * that its copies share. Answers are kept twice: in the answering role's mail, for its own
 * display, and in a table across roles, from which Count makes its totals.
 */
using System.Collections.Concurrent;
using System.Globalization;

namespace Services.Mail;

/// <summary>The commands that send mails, and those that answer and count the polls of statistics mails.</summary>
internal sealed class MailSending(MailService service)
{
    /// <summary>
    /// Counted in characters, not bytes: 1024 stay inline, 1025 get a content id.
    /// </summary>
    private const int MaxInlineContent = 1024;

    /// <summary>
    /// Keyed by poll and role, so a later answer replaces the role's earlier one and each role
    /// counts once. Entries do not depend on the mail, and outlast its deletion.
    /// </summary>
    private readonly ConcurrentDictionary<(string StatisticId, long RoleId), string> replies = new();

    public object? Send(MailRequest request)
    {
        Post(request.RoleId, request.Read<Letter>(), statistics: null);
        return null;
    }

    public object? SendStatistics(MailRequest request)
    {
        PollParam param = request.Read<PollParam>();
        Letter letter = param.SendMailData ?? throw new MailRefusedException("no mail");
        // The duration comes in seconds and the clock in milliseconds: 60 ends the poll 60,000 ms
        // from now. The id is made once here, so that the answers from different mailboxes count
        // together.
        Post(request.RoleId, letter, new MailStatistics(NewId(), letter.FromRoleId, Mailbox.Now + param.TimeoutDur * 1000));
        return null;
    }

    public object Answer(MailRequest request)
    {
        ReplyParam param = request.Read<ReplyParam>();
        Mailbox mailbox = service.Mailbox(request.RoleId);
        if (mailbox.Find(param.ReplyFromMailId ?? "") is not { StatisticData: { } statistics } mail)
            throw new MailRefusedException("no statistics mail");
        // An answer in the very millisecond of the timeout is still accepted.
        if (statistics.Timeout < Mailbox.Now)
            throw new MailRefusedException("statistics over");

        string reply = param.Reply ?? "";
        replies[(statistics.StatisticId, request.RoleId)] = reply;
        // Change returns null when the same reply is given again; the mail found above then serves
        // as the result.
        MailRecord? changed = mailbox.Change(mail.MailId, stored => stored with { StatisticData = statistics with { Reply = reply } });
        service.PushRedPoint(request.RoleId);
        return (changed ?? mail).ToWire();
    }

    public object Count(MailRequest request)
    {
        string? statisticId = request.Read<ReplyParam>().StatisticId;
        // The creator is looked up in the caller's own mailbox and is 0 when no mail there has
        // this poll. The totals below cover the replies of all roles: "a", "a" and "b" give "a":
        // "2" and "b": "1".
        MailStatistics? statistics = service.Mailbox(request.RoleId).Mails.Select(mail => mail.StatisticData)
            .FirstOrDefault(data => data != null && data.StatisticId == statisticId);
        return new
        {
            request.AppId,
            statisticId,
            creatorId = statistics?.CreatorId ?? 0,
            statisticData = replies.Where(reply => reply.Key.StatisticId == statisticId).CountBy(reply => reply.Value)
                .ToDictionary(count => count.Key, count => count.Value.ToString(CultureInfo.InvariantCulture)),
        };
    }

    private void Post(long caller, Letter letter, MailStatistics? statistics)
    {
        // A receiver named twice gets one mail. Without receivers only the sender's copy is
        // delivered.
        long[] receivers = [.. (letter.ToRoleIds ?? []).Distinct()];
        var mail = new MailRecord
        {
            MailType = letter.MailType,
            FromRoleId = letter.FromRoleId,
            ToRoleIdList = receivers,
            Title = letter.Title ?? "",
            SubTitle = letter.SubTitle ?? "",
            Content = letter.Content ?? "",
            Flags = letter.Flags ?? [],
            Userdata = letter.Userdata ?? "",
            Lifetime = letter.Lifetime,
            Version = letter.Version ?? "",
            StatisticData = statistics,
        };

        // The sender's copy goes first, so that a mail to oneself ends up as the newest one. It is never addressed to the sender:
        // the local store would list it in the inbox too.
        long sender = letter.FromRoleId != 0 ? letter.FromRoleId : caller;
        // Sender 5 with receivers 5 and 7 gives 7; with receiver 5 alone it gives 0, which the
        // mailbox leaves as it is on a sent copy.
        long addressee = receivers.FirstOrDefault(receiver => receiver != sender);
        service.Deliver(sender, WithContentId(mail) with { ToRoleId = addressee, ReadStatus = true, Sf = MailRecord.SendBoxFlag });
        // WithContentId runs anew for each copy, so a long content has a different content id in
        // each mailbox.
        foreach (long receiver in receivers)
            service.Deliver(receiver, WithContentId(mail) with { Order = (byte)(statistics == null ? 0 : 1) });
    }

    private static MailRecord WithContentId(MailRecord mail) => mail.Content.Length > MaxInlineContent ? mail with { ContentId = NewId() } : mail;

    private static string NewId() => Guid.NewGuid().ToString("N");

    private sealed record Letter(
        long FromRoleId, long[]? ToRoleIds, string[]? Flags, string? Title, string? SubTitle, string? Content,
        int MailType, string? Userdata, long Lifetime, string? Version);

    private sealed record PollParam(long TimeoutDur, Letter? SendMailData);

    private sealed record ReplyParam(string? StatisticId, string? Reply, string? ReplyFromMailId);
}
