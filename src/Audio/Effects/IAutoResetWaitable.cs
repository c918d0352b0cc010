namespace Tovin.NuvoAudio;

/// <summary>
/// Gives the latest effect request an automatic end, so call it before the next request. Conditions are tested once a frame on the main thread.
/// The result may be yielded by a coroutine, or ignored.
/// </summary>
public interface IAutoResetWaitable
{
    Wait Until(Func<bool> condition);

    Wait While(Func<bool> condition);

    /// <summary>Ends the effect after that much scaled time, counted from this call.</summary>
    Wait ForSeconds(float seconds);
}
