namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// The pushed mails that the game has not been given yet, in the order of their arrival, and the pacing of the passes that complete them.
/// An entry holds a whole mail, or only an id whose mail must be fetched. Thread-safe.
/// </summary>
internal sealed class PendingMails
{
    private const int MaxRepliesWithoutMail = 5;
    private const int FirstDelaySeconds = 1;
    private const int MaxDelaySeconds = 60;

    private readonly OrderedDictionary<string, Entry> entries = [];
    private bool isPassRunning;
    private int nextDelaySeconds = FirstDelaySeconds;
    private int passCount;

    public int Count
    {
        get
        {
            lock (entries)
                return entries.Count;
        }
    }

    /// <summary>Lets a delayed pass see that a push has started another one meanwhile.</summary>
    public int PassCount => Volatile.Read(ref passCount);

    /// <summary>False when the id is already pending; that entry keeps what it holds.</summary>
    public bool TryAdd(string mailId, ORVKMailData? mail)
    {
        lock (entries)
        {
            if (!entries.TryGetValue(mailId, out Entry? entry))
                return entries.TryAdd(mailId, new Entry(mail));
            // The mail has changed again, and what is held or already being fetched may be older than that.
            if (mail == null && (entry.Mail != null || entry.IsInPass))
                entry.IsOutdated = true;
            return false;
        }
    }

    public void Remove(IEnumerable<string?> mailIds)
    {
        lock (entries)
        {
            foreach (string mailId in mailIds.OfType<string>())
                entries.Remove(mailId);
        }
    }

    public void Clear()
    {
        lock (entries)
            entries.Clear();
    }

    /// <summary>False when nothing is pending or a pass is under way.</summary>
    public bool TryBeginPass()
    {
        lock (entries)
        {
            if (isPassRunning || entries.Count == 0)
                return false;
            isPassRunning = true;
            passCount++;
            return true;
        }
    }

    /// <summary>The first entry decides what the pass works on: all whole mails, or else all ids. The other list is empty.</summary>
    public (List<ORVKMailData> Mails, List<string> Ids) TakeWork()
    {
        lock (entries)
        {
            bool takesMails = entries.Count > 0 && entries.GetAt(0).Value.Mail != null;
            foreach (Entry entry in entries.Values)
                entry.IsInPass = (entry.Mail != null) == takesMails;
            return takesMails ? ([.. entries.Values.Select(entry => entry.Mail).OfType<ORVKMailData>()], []) : ([], [.. entries.Keys]);
        }
    }

    /// <summary>Takes the service's answer to a pass for ids. An id that it keeps leaving out belongs to a mail that is gone.</summary>
    public void NoteReply(IEnumerable<ORVKMailData> returned)
    {
        HashSet<string> returnedIds = [.. returned.Select(mail => mail.mailId)];
        lock (entries)
        {
            foreach ((string mailId, Entry entry) in entries.Where(pair => pair.Value.IsInPass && !returnedIds.Contains(pair.Key)).ToList())
            {
                if (++entry.RepliesWithoutMail == MaxRepliesWithoutMail)
                    entries.Remove(mailId);
            }
        }
    }

    /// <summary>Removes the completed mails and returns the seconds to wait before the next pass.</summary>
    public int EndPass(List<ORVKMailData> completed)
    {
        lock (entries)
        {
            isPassRunning = false;
            foreach (ORVKMailData mail in completed)
            {
                if (entries.Remove(mail.mailId ?? "", out Entry? entry) && entry.IsOutdated)
                    entries.Add(mail.mailId!, new Entry(null));
            }

            // To the end, or an entry that cannot be completed would starve those of the other kind.
            foreach ((string mailId, Entry entry) in entries.Where(pair => pair.Value.IsInPass).ToList())
            {
                entry.IsInPass = false;
                entry.WasTried = true;
                entries.Remove(mailId);
                entries.Add(mailId, entry);
            }

            return NextDelay(madeProgress: completed.Count > 0);
        }
    }

    private int NextDelay(bool madeProgress)
    {
        if (madeProgress || entries.Count == 0)
            nextDelaySeconds = FirstDelaySeconds;
        if (madeProgress || entries.Count == 0 || entries.Values.Any(entry => !entry.WasTried))
            return 0;
        int delay = nextDelaySeconds;
        nextDelaySeconds = Math.Min(delay * 2, MaxDelaySeconds);
        return delay;
    }

    private sealed class Entry(ORVKMailData? mail)
    {
        public bool IsInPass;
        public bool WasTried;
        public bool IsOutdated;
        public int RepliesWithoutMail;

        public ORVKMailData? Mail => mail;
    }
}
