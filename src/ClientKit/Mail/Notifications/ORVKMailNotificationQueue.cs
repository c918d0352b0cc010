namespace Plugins.ORVKStageMailSDK;

/// <summary>Results that wait for the game, in arrival order. Thread-safe; the queue object itself is the lock.</summary>
public sealed class ORVKMailNotificationQueue
{
    private const int MaxDeliveriesPerCall = 5;

    private readonly Queue<IMailNotification?> notifications = [];
    private bool isDelivering;

    public int Count
    {
        get
        {
            lock (this)
                return notifications.Count;
        }
    }

    public void Enqueue(IMailNotification? n)
    {
        lock (this)
            notifications.Enqueue(n);
    }

    /// <summary>Returns null when the queue is empty.</summary>
    public IMailNotification? Dequeue()
    {
        lock (this)
            return notifications.TryDequeue(out IMailNotification? oldest) ? oldest : null;
    }

    public void Clear()
    {
        lock (this)
            notifications.Clear();
    }

    /// <summary>
    /// Delivers up to five notifications while holding the lock. An observer's exception reaches the caller; the rest stay queued.
    /// Does nothing inside an observer method.
    /// </summary>
    public void Notify()
    {
        lock (this)
        {
            if (isDelivering)
                return;
            isDelivering = true;
            try
            {
                // Taken one at a time: an observer may add to the queue, or empty it by destroying the SDK.
                int delivered = 0;
                while (delivered < MaxDeliveriesPerCall && notifications.TryDequeue(out IMailNotification? next))
                {
                    if (next == null)
                        continue;
                    delivered++;
                    next.Notify();
                }
            }
            finally
            {
                isDelivering = false;
            }
        }
    }
}
