using System.Text;

namespace Plugins.ORVKStageMailSDK;

/// <summary>Appends the pending lines to the log file, opening and closing it once per pass.</summary>
internal sealed class LogFileWriter() : LogWorker<string>("LogHandle")
{
    // No byte-order mark, and an unpaired surrogate in a mail must not throw and end the writer.
    private static readonly UTF8Encoding encoding = new(encoderShouldEmitUTF8Identifier: false, throwOnInvalidBytes: false);

    protected override bool IsLossless => true;

    public void Start(string path) => Start(lines => Append(path, lines));

    protected override void ReportFailure(Exception e) =>
        ORVKMailSDKLog.Log("----------------------------------------------------------LogHandle-----e is:" + e);

    private static void Append(string path, string[] lines)
    {
        using var file = new StreamWriter(new FileStream(path, FileMode.Append, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete), encoding);
        foreach (string line in lines)
            file.Write(line + "\n");
    }
}
