namespace Tovin.NuvoAudio.Runtime;

/// <summary>An effect request in force.</summary>
/// <param name="sequence">Rises with every request.</param>
internal sealed class TweakRequest(Effect effect, long sequence)
{
    public Effect Effect => effect;

    public long Sequence => sequence;

    /// <summary>Tells when the request ends; null without an automatic end.</summary>
    public Func<bool>? End { get; set; }

    public bool IsFinished()
    {
        try
        {
            return End?.Invoke() ?? false;
        }
        catch (Exception e)
        {
            // Otherwise a broken condition would leave the effect on for good.
            Log.Exception(e);
            return true;
        }
    }
}
