using varn;

namespace Bench.Stall;

/// <summary>The background download of 1,000 bundles from a server that doesn't answer.</summary>
internal sealed class Download : IGamePart
{
    private int failures;
    private bool wasRetryPending;

    public Download()
    {
        InstalledClient.AddMissingBundles(1_000);
        ResourceCore.GetInstance().StartMiniUpdate();
    }

    public string Summary => $"{failures} failed attempts";

    public void Step(int frame)
    {
        bool isRetryPending = ResourceCore.GetInstance().IsRetryPending;
        failures += isRetryPending && !wasRetryPending ? 1 : 0;
        wasRetryPending = isRetryPending;
    }
}
