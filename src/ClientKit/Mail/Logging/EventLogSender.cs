namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// Posts the pending entries to the event-log service through the local store's HTTP client. Rejected ones are retried in the next pass.
/// While the service doesn't answer, a pass ends with its first entry, and the next one waits up to a minute.
/// </summary>
internal sealed class EventLogSender() : LogWorker<(string Tag, LogLine Line)>("LogDotHandle")
{
    private const int MaxInterval = 60_000;

    protected override bool IsLossless => false;

    /// <summary>Posts one entry on the calling thread. Returns false if it should be retried; without an HTTP client it is dropped.</summary>
    public static bool Send(string tag, LogLine line) => Post(tag, line) == true;

    public void Start() => Start(SendAll);

    protected override void ReportFailure(Exception e) => ORVKMailSDKLog.LogError("ORVKMailSDKLog:LogDotHandle--err:" + e);

    protected override int LengthOf((string Tag, LogLine Line) entry) => entry.Line.Length;

    /// <summary>Whether the service accepts the entry; null if it doesn't answer.</summary>
    private static bool? Post(string tag, LogLine line)
    {
        if (MailController.getInstance().mHttpClient is not { } client)
            return true;
        DotLogFormat record = ORVKMailSDKLog.GetDotLogFormat();
        record.mLogTag = tag;
        record.mLogInfo = line.ToString();
        bool? accepted = client.PostEvent(record, 0);
        ORVKMailSDKLog.ReturnDotLogFormat(record);
        return accepted;
    }

    private void SendAll((string Tag, LogLine Line)[] entries)
    {
        for (int i = 0; i < entries.Length; i++)
        {
            bool? accepted = Post(entries[i].Tag, entries[i].Line);
            if (accepted == null)
            {
                Array.ForEach(entries[i..], Add);
                Interval = Math.Min(Interval * 2, MaxInterval);
                return;
            }

            if (accepted == false)
                Add(entries[i]);
        }

        Interval = UsualInterval;
    }
}
