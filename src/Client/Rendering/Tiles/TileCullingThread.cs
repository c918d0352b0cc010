using Engine.Application;

namespace SceneOrnament.TileRenderer;

/// <summary>The one background thread that culls for all levels of detail. <see cref="TileController"/> starts and stops it.</summary>
public static class TileCullingThread
{
    internal static readonly RequestBuffer sRequestBuffer = new(2);
    internal static readonly AutoResetEvent sEventLock = new(initialState: false);
    internal static Thread? sTileCullingThread;
    internal static volatile bool sRunning;

    private static Thread? stoppedThread;

    static TileCullingThread() => App.Ended += static () =>
    {
        Stop();
        JoinStoppedThread();
    };

    public delegate void OnCompleted();

    /// <summary>True when <see cref="Request"/> would not overwrite a request that has yet to run.</summary>
    internal static bool CanRequest => sRequestBuffer.mNext is null or { mFinished: true };

    /// <summary>Stores a request in the ring's waiting slot. The caller checks that the slot is free and wakes the worker.</summary>
    public static void Request(CullingRequest req) => sRequestBuffer.mNext = new() { mReq = req };

    /// <summary>The worker's body.</summary>
    public static void ThreadLoop()
    {
        while (sRunning)
        {
            sEventLock.WaitOne();
            if (!sRunning)
                return;
            sRequestBuffer.Flip();
            Culling();
        }
    }

    internal static void Start()
    {
        if (sTileCullingThread != null)
            return;
        // Join before setting sRunning, or the old worker would never leave its loop.
        JoinStoppedThread();
        sRunning = true;
        sTileCullingThread = new Thread(ThreadLoop) { Name = "Tile culling", IsBackground = true };
        sTileCullingThread.Start();
        // The old worker may have consumed the signal of a request that was posted after the stop.
        sEventLock.Set();
    }

    /// <summary>Drops a waiting request and returns at once; a running pass finishes first.</summary>
    internal static void Stop()
    {
        sRunning = false;
        sEventLock.Set();
        sRequestBuffer.Clear();
        stoppedThread = sTileCullingThread ?? stoppedThread;
        sTileCullingThread = null;
    }

    private static void JoinStoppedThread()
    {
        stoppedThread?.Join();
        stoppedThread = null;
    }

    private static void Culling()
    {
        if (sRequestBuffer.mCurrent is not { mFinished: false } current)
            return;
        CullingRequest request = current.mReq;
        Plane[]? frustum = request.mFrustumCulling ? request.mCameraPlanes : null;
        try
        {
            lock (request.mTilesReadOnly)
                request.mBufferWriteOnly.Fill(request.mViewRect, request.mTilesReadOnly, request.mNodesReadOnly, frustum);
        }
        catch (Exception e)
        {
            // An unhandled exception on this thread would end the process.
            Log.Exception(e);
        }

        // After a failed pass too, or its level would wait for the result forever.
        Callbacks.Run(request.mCallBack, 0, static (callback, _) => callback());
        current.mFinished = true;
    }
}
