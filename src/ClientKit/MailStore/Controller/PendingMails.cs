namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// The pushed mails that the game has not been given yet, in the order of their arrival, and the pacing of the passes that complete them.
/// An entry holds a whole mail, or only an id whose mail must be fetched. Thread-safe.
/// </summary>
internal sealed class PendingMails
{
    private const int MaxRepliesWithoutMail = 5;
    private const int MaxContentTries = 5;
    private const int FirstDelaySeconds = 1;
    private const int MaxDelaySeconds = 60;

    private readonly OrderedDictionary<string, Entry> entries = [];
    private readonly HashSet<string> dropped = [];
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

    /// <summary>Adds a pushed mail, or with null an id. False when the id is already pending; the newest push then counts.</summary>
    public bool TryAdd(string mailId, ORVKMailData? mail)
    {
        lock (entries)
        {
            if (!entries.TryGetValue(mailId, out Entry? entry))
                return entries.TryAdd(mailId, new Entry(mail));
            // What a pass has already taken may be older than this push, which then waits for the end of the pass.
            if (entry.IsTaken && entry.Next == null)
                entry.Next = new Entry(mail);
            else
                (entry.Next ?? entry).Replace(mail);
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

    /// <summary>Drops all entries for a sync, which fetches their mails too. <see cref="TakeDropped"/> returns their ids after it.</summary>
    public void Clear()
    {
        lock (entries)
        {
            dropped.UnionWith(entries.Keys);
            entries.Clear();
        }
    }

    public List<string> TakeDropped()
    {
        lock (entries)
        {
            List<string> ids = [.. dropped];
            dropped.Clear();
            return ids;
        }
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
            {
                entry.IsInPass = (entry.Mail != null) == takesMails;
                entry.IsTaken = entry.IsInPass || !takesMails;
            }

            return takesMails ? ([.. entries.Values.Select(entry => entry.Mail).OfType<ORVKMailData>()], []) : ([], [.. entries.Keys]);
        }
    }

    /// <summary>Takes the service's answer to a pass for ids. Removes and returns the ids that it keeps leaving out: their mails are gone.</summary>
    public List<string> NoteReply(IEnumerable<ORVKMailData> returned)
    {
        HashSet<string> returnedIds = [.. returned.Select(mail => mail.mailId)];
        lock (entries)
        {
            List<string> gone = [.. entries
                .Where(pair => pair.Value.IsInPass && !returnedIds.Contains(pair.Key) && ++pair.Value.RepliesWithoutMail == MaxRepliesWithoutMail)
                .Select(pair => pair.Key)];
            gone.ForEach(mailId => entries.Remove(mailId));
            return gone;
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
                // An entry that isn't taken has come since a sync dropped all others.
                if (!entries.TryGetValue(mail.mailId, out Entry? entry) || !entry.IsTaken)
                    continue;
                entries.Remove(mail.mailId);
                if (entry.Next != null)
                    entries.Add(mail.mailId, entry.Next);
            }

            foreach ((string mailId, Entry entry) in entries.Where(pair => pair.Value.IsTaken).ToList())
            {
                entry.IsTaken = false;
                if (!entry.IsInPass && entry.Next == null)
                    continue;
                // Move it to the end, or an entry that can't be completed would starve those of the other kind.
                entries.Remove(mailId);
                entries.Add(mailId, entry.Next ?? entry);
                entry.IsInPass = false;
                if (entry.Tries++ == 0)
                    nextDelaySeconds = FirstDelaySeconds;
                // A mail whose content can't be had may have changed or be gone, which only the service knows.
                if (entry.Tries == MaxContentTries)
                    entry.Replace(null);
            }

            return NextDelay(madeProgress: completed.Count > 0);
        }
    }

    private int NextDelay(bool madeProgress)
    {
        if (madeProgress || entries.Count == 0)
            nextDelaySeconds = FirstDelaySeconds;
        if (madeProgress || entries.Count == 0 || entries.Values.Any(entry => entry.Tries == 0))
            return 0;
        int delay = nextDelaySeconds;
        nextDelaySeconds = Math.Min(delay * 2, MaxDelaySeconds);
        return delay;
    }

    private sealed class Entry(ORVKMailData? mail)
    {
        /// <summary>Whether the pass under way works on what the entry holds.</summary>
        public bool IsInPass;
        /// <summary>Whether the pass under way can complete the entry. A pass for ids also asks for the mails that were pushed whole.</summary>
        public bool IsTaken;
        public int Tries;
        public int RepliesWithoutMail;

        /// <summary>Null for an id.</summary>
        public ORVKMailData? Mail { get; private set; } = mail;

        /// <summary>What was pushed since the pass took the entry.</summary>
        public Entry? Next { get; set; }

        /// <summary>Keeps the newer mail. An entry with only an id stays as it is, because its mail will be fetched anyway.</summary>
        public void Replace(ORVKMailData? pushed)
        {
            if (pushed == null || Mail != null && pushed.updateTime >= Mail.updateTime)
                Mail = pushed;
        }
    }
}
