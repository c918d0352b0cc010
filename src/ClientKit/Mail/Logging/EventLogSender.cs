namespace Plugins.ORVKStageMailSDK;

/// <summary>Posts the pending entries to the event-log service through the local store's HTTP client. Rejected ones are retried in the next pass.</summary>
internal sealed class EventLogSender() : LogWorker<(string Tag, string Line)>("LogDotHandle")
{
    protected override bool IsLossless => false;

    /// <summary>Posts one entry on the calling thread. Returns false if it should be retried; without an HTTP client it is dropped.</summary>
    public static bool Send(string tag, string line)
    {
        if (MailController.getInstance().mHttpClient is not { } client)
            return true;
        DotLogFormat record = ORVKMailSDKLog.GetDotLogFormat();
        record.mLogTag = tag;
        record.mLogInfo = line;
        bool accepted = client.HandleMessageDot(record, 0);
        ORVKMailSDKLog.ReturnDotLogFormat(record);
        return accepted;
    }

    public void Start() => Start(entries =>
    {
        foreach ((string Tag, string Line) entry in entries)
        {
            if (!Send(entry.Tag, entry.Line))
                Add(entry);
        }
    });

    protected override void ReportFailure(Exception e) => ORVKMailSDKLog.LogError("ORVKMailSDKLog:LogDotHandle--err:" + e);
}
