namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// The pushed mails that the game has not been given yet, in the order of their arrival, and the pacing of the passes that complete them.
/// An entry holds a whole mail, or only an id whose mail must be fetched. Thread-safe.
/// </summary>
internal sealed class PendingMails
{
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

    /// <summary>Adds a pushed mail, or with null an id. False when that replaces an earlier push of the mail.</summary>
    public bool TryAdd(string mailId, ORVKMailData? mail)
    {
        lock (entries)
        {
            bool isNew = !entries.ContainsKey(mailId);
            entries[mailId] = new Entry(mail);
            nextDelaySeconds = FirstDelaySeconds;
            return isNew;
        }
    }

    public void Remove(IEnumerable<string> mailIds)
    {
        lock (entries)
        {
            foreach (string mailId in mailIds)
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
            List<string> ids = takesMails ? [] : [.. entries.Keys];
            List<ORVKMailData> mails = takesMails ? [.. entries.Values.Select(entry => entry.Mail).OfType<ORVKMailData>()] : [];
            foreach ((string mailId, Entry entry) in entries.ToList())
            {
                entry.IsTaken = !takesMails || entry.Mail != null;
                if (entry.Mail != null != takesMails)
                    continue;
                // To the end, or an entry that can't be completed would starve those of the other kind.
                entries.Remove(mailId);
                entries.Add(mailId, entry);
            }

            return (mails, ids);
        }
    }

    /// <summary>Removes the completed mails, unless they were pushed again meanwhile, and returns the seconds to wait before the next pass.</summary>
    public int EndPass(List<ORVKMailData> completed)
    {
        lock (entries)
        {
            isPassRunning = false;
            foreach (ORVKMailData mail in completed)
            {
                if (entries.TryGetValue(mail.mailId, out Entry? entry) && entry.IsTaken)
                    entries.Remove(mail.mailId);
            }

            int delay = completed.Count > 0 || entries.Count == 0 ? 0 : nextDelaySeconds;
            nextDelaySeconds = delay == 0 ? FirstDelaySeconds : Math.Min(delay * 2, MaxDelaySeconds);
            return delay;
        }
    }

    private sealed class Entry(ORVKMailData? mail)
    {
        public bool IsTaken;

        /// <summary>Null for an id.</summary>
        public ORVKMailData? Mail => mail;
    }
}
