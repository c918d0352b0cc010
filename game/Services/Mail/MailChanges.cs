/*
 * Turns each changing command into a set of mail ids in the caller's mailbox and hands them to
 * Change or Remove. Those alter the mailbox one mail at a time, so no lock spans a whole command,
 * and push through the service only when at least one mail really changed.
 */
namespace Services.Mail;

/// <summary>The commands that change or delete mails. Each pushes what it changed and returns the "data" of its reply.</summary>
internal sealed class MailChanges(MailService service)
{
    public object MarkRead(MailRequest request)
    {
        Selection selection = request.Read<Selection>();
        Mailbox mailbox = service.Mailbox(request.RoleId);
        // Types and ids add up: type list [2] with id list ["m0"] selects the mails of type 2 and
        // also m0. A null or empty type list adds nothing.
        IEnumerable<string> byType = selection.MailTypeList is [_, ..] types
            ? mailbox.Mails.Where(mail => types.Contains(mail.MailType)).Select(mail => mail.MailId)
            : [];
        return Change(mailbox, byType.Concat(selection.MailIdList ?? []), mail => mail with { ReadStatus = true });
    }

    public object SetLock(MailRequest request)
    {
        Selection selection = request.Read<Selection>();
        // The live client sends "true" and "false", the local store "1" and "0".
        bool isLock = selection.Status is "true" or "1";
        return Change(service.Mailbox(request.RoleId), selection.MailIdList ?? [], mail => mail with { IsLock = isLock });
    }

    public object SetOrder(MailRequest request)
    {
        Dictionary<string, byte> orders = request.Read<Dictionary<string, byte>>();
        // The lookup cannot miss, because Change visits only ids taken from these keys.
        return Change(service.Mailbox(request.RoleId), orders.Keys, mail => mail with { Order = orders[mail.MailId] });
    }

    public object Delete(MailRequest request) => Remove(service.Mailbox(request.RoleId), request.Read<Selection>().MailIdList ?? []);

    public object DeleteRead(MailRequest request)
    {
        int[] types = request.Read<Selection>().TypeList ?? [];
        Mailbox mailbox = service.Mailbox(request.RoleId);
        // Without a type list nothing is deleted.
        return Remove(mailbox, mailbox.Mails
            .Where(mail => mail is { ReadStatus: true, IsLock: false, RewardTaken: true } && types.Contains(mail.MailType))
            .Select(mail => mail.MailId));
    }

    private object Change(Mailbox mailbox, IEnumerable<string> ids, Func<MailRecord, MailRecord> change)
    {
        // Sorted before the first change. With m0 already read, m1 unread and x unknown, marking
        // all three read gives succList m0 and m1 and failList x, but pushes only m1.
        ILookup<bool, string> known = ids.Distinct().ToLookup(id => mailbox.Find(id) != null);
        string[] changed = [.. known[true].Where(id => mailbox.Change(id, change) != null)];
        if (changed.Length > 0)
        {
            service.PushUpdate(mailbox.RoleId, changed);
            service.PushRedPoint(mailbox.RoleId);
        }

        return new { succList = known[true], failList = known[false] };
    }

    private object Remove(Mailbox mailbox, IEnumerable<string> ids)
    {
        // A repeated id is reported once, as its second removal finds nothing.
        string[] removed = [.. ids.Where(mailbox.Remove)];
        if (removed.Length > 0)
            service.PushRedPoint(mailbox.RoleId);
        return new { delSuccList = removed };
    }

    private sealed record Selection(string[]? MailIdList, int[]? MailTypeList, int[]? TypeList, string? Status);
}
