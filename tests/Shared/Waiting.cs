using System.Runtime.CompilerServices;

namespace Tests.Shared;

internal static class Waiting
{
    /// <summary>Long enough that only a hanging test reaches it, even on a busy machine.</summary>
    public const float Timeout = 60;

    private const int EntriesShown = 10;
    private const int MaxEntryLength = 500;

    /// <summary>Steps frames until the condition holds. A timeout fails the test with the condition's source and the end of the log.</summary>
    public static void WaitUntil(
        this Engine.Hosting.HeadlessHost host,
        Func<bool> condition,
        float timeoutSeconds = Timeout,
        [CallerArgumentExpression(nameof(condition))] string text = "")
    {
        if (host.StepUntil(condition, timeoutSeconds))
            return;
        IEnumerable<string> log = host.Entries.TakeLast(EntriesShown)
            .Select(entry => $"  {entry.Kind}: {entry.Text[..Math.Min(entry.Text.Length, MaxEntryLength)]}");
        Assert.Fail($"Timed out after {timeoutSeconds} s waiting for {text}\nLast log entries:\n{string.Join('\n', log)}");
    }
}
