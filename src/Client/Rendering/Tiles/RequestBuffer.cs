namespace SceneOrnament.TileRenderer;

/// <summary>A ring of culling requests: the worker runs the current one while the next one waits. Thread-safe.</summary>
public sealed class RequestBuffer(int size)
{
    private readonly RequestWithStatus?[] requests = new RequestWithStatus?[size];
    private readonly Lock gate = new();
    private int current;

    public RequestWithStatus? mCurrent
    {
        get
        {
            lock (gate)
                return requests[current];
        }
    }

    public RequestWithStatus? mNext
    {
        get
        {
            lock (gate)
                return requests[NextIndex];
        }
        set
        {
            lock (gate)
                requests[NextIndex] = value;
        }
    }

    private int NextIndex => (current + 1) % requests.Length;

    public void Flip()
    {
        lock (gate)
            current = NextIndex;
    }

    internal void Clear()
    {
        lock (gate)
            Array.Clear(requests);
    }

    public sealed class RequestWithStatus
    {
        public CullingRequest mReq;
        public volatile bool mFinished;
    }
}
