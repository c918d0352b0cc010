namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// What has happened to each mail since the store was started. A record that was requested before a change must not undo it, so each one carries
/// the number of the last event that it can know of: <see cref="ORVKMailData.Revision"/>. Thread-safe.
/// </summary>
internal sealed class MailHistory
{
    /// <summary>The revision of a record that is known to be older than the stored one.</summary>
    public const long Outdated = -1;

    private const long Forever = long.MaxValue;

    private readonly Dictionary<string, (long Changed, long Stored)> events = [];
    private long revision;

    /// <summary>The number of the last event.</summary>
    public long Now
    {
        get
        {
            lock (events)
                return revision;
        }
    }

    /// <summary>Records that the player or the service changed or deleted mails. Call it in the same write transaction.</summary>
    public void RecordChange(IEnumerable<string> mailIds)
    {
        lock (events)
        {
            revision++;
            foreach (string mailId in mailIds)
                events[mailId] = (Math.Max(revision, ChangedAt(mailId)), StoredAt(mailId));
        }
    }

    /// <summary>Records that the service has confirmed a deletion. Later records of these mails are ignored.</summary>
    public void RecordDeletion(IEnumerable<string> mailIds)
    {
        lock (events)
        {
            revision++;
            foreach (string mailId in mailIds)
                events[mailId] = (Forever, StoredAt(mailId));
        }
    }

    /// <summary>Records that a record of the service was stored, and returns the event's number.</summary>
    public long RecordStored(string mailId)
    {
        lock (events)
        {
            events[mailId] = (ChangedAt(mailId), ++revision);
            return revision;
        }
    }

    public bool IsDeleted(string mailId)
    {
        lock (events)
            return ChangedAt(mailId) == Forever;
    }

    /// <summary>Whether the mail was changed or deleted after the record was requested.</summary>
    public bool HasChangedSince(ORVKMailData mail)
    {
        lock (events)
            return ChangedAt(mail.mailId) > mail.Revision;
    }

    /// <summary>Whether a record of the service was stored after the given event.</summary>
    public bool WasStoredSince(string mailId, long since)
    {
        lock (events)
            return StoredAt(mailId) > since;
    }

    /// <summary>Whether the database may hold something newer than the record.</summary>
    public bool IsOutdated(ORVKMailData mail)
    {
        lock (events)
            return mail.Revision == Outdated || Math.Max(ChangedAt(mail.mailId), StoredAt(mail.mailId)) > mail.Revision;
    }

    private long ChangedAt(string mailId) => events.GetValueOrDefault(mailId).Changed;

    private long StoredAt(string mailId) => events.GetValueOrDefault(mailId).Stored;
}
