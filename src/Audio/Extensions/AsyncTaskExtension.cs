namespace Tovin.Extension;

public static class AsyncTaskExtension
{
    public const float MillisecondInSeconds = 0.001f;

    /// <summary>Waits in real time. Cancellation ends the wait normally instead of throwing.</summary>
    public static async Task Delay(int milliseconds, CancellationToken cancellationToken = default) =>
        await Task.Delay(milliseconds, cancellationToken).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);

    /// <inheritdoc cref="Delay"/>
    public static Task DelaySeconds(float seconds, CancellationToken cancellationToken = default) => Delay(TimeExtension.SecToMs(seconds), cancellationToken);

    /// <inheritdoc cref="Delay"/>
    public static Task DelaySeconds(double seconds, CancellationToken cancellationToken = default) => Delay(TimeExtension.SecToMs(seconds), cancellationToken);

    /// <summary>Also true for a missing source.</summary>
    public static bool IsCanceled(this CancellationTokenSource? cancellationTokenSource) => cancellationTokenSource?.IsCancellationRequested ?? true;
}
