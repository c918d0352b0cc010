using System.Globalization;

namespace Plugins.ORVKStageMailSDK;

/// <summary>A line of the mail log. It is formatted only when written, so logging a large result doesn't copy it on the caller's thread.</summary>
internal readonly record struct LogLine(DateTime Utc, string? Message, string? Payload = null, bool IsError = false)
{
    public string LocalTime => Utc.ToLocalTime().ToString("yyyy-MM-dd HH:mm:ss:fff", CultureInfo.InvariantCulture);

    public string Separator => IsError ? ": error " : ": ";

    public override string ToString() => LocalTime + Separator + Message + Payload;
}
