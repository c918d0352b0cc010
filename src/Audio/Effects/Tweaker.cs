namespace Tovin.NuvoAudio.Runtime;

/// <summary>The requests in force for one effect type, and the state of the coroutine that follows them.</summary>
internal sealed class Tweaker
{
    public Routine? Coroutine;

    private long sequence;

    /// <summary>In ascending order of intensity.</summary>
    public List<TweakRequest> Requests { get; } = [];

    public bool IsTweaking { get; set; }

    /// <summary>The request made last, to which an automatic end is attached.</summary>
    public TweakRequest? Latest { get; private set; }

    /// <summary>The request that the parameter follows; null while it returns to rest.</summary>
    public TweakRequest? Tracked { get; private set; }

    /// <summary>The parameter has arrived at the value of <see cref="Tracked"/>.</summary>
    public bool HasArrived { get; set; }

    /// <summary>The request that moved the parameter last. It supplies the name of a custom parameter to a reset.</summary>
    public Effect Applied { get; private set; }

    /// <summary>The reset callbacks of all requests since the tweaker was last idle.</summary>
    public Action<EffectType>? OnReset { get; set; }

    /// <summary>Adds a request; true when it takes effect now instead of waiting for a more intense one to end.</summary>
    public bool Add(Effect effect)
    {
        // A request stays listed for a frame after its tween, in case an end is attached. After this call none can be.
        if (HasArrived && Tracked is { End: null })
            RemoveTracked();
        bool takesOver = Tracked == null || effect.IsMoreIntenseThan(Requests[^1].Effect);
        Latest = new TweakRequest(effect, sequence++);
        int index = Requests.Count;
        while (index > 0 && Requests[index - 1].Effect.IsMoreIntenseThan(effect))
            index--;
        Requests.Insert(index, Latest);
        return takesOver;
    }

    /// <summary>Does nothing when the latest request has already left the list.</summary>
    public void AttachToLatest(Func<bool> end)
    {
        if (!Requests.Contains(Latest!))
            return;
        if (Latest!.End == null)
            Latest.End = end;
        else
            Log.Error(Utility.LogTitle + "The latest waitable isn't the base type:TweakingWaitableBase");
    }

    public Effect TrackMostIntense()
    {
        Tracked = Requests[^1];
        HasArrived = false;
        Applied = Tracked.Effect;
        return Applied;
    }

    public void RemoveTracked()
    {
        // A request without an end is final: older ones that it interrupted must not come back after it.
        if (Tracked is { End: null } final)
            Requests.RemoveAll(other => other.End == null && other.Sequence < final.Sequence && SharesParameter(other));
        Requests.Remove(Tracked!);
        Tracked = null;
    }

    /// <summary>Drops the waiting requests whose automatic end has come, so that they do not play out late.</summary>
    public void RemoveExpired()
    {
        // Copied: a condition is game code and may change the list.
        foreach (TweakRequest request in Requests.ToArray())
        {
            if (!ReferenceEquals(request, Tracked) && request.IsFinished())
                Requests.Remove(request);
        }
    }

    public bool HasRequestForAppliedParameter() => Requests.Exists(SharesParameter);

    public void Clear()
    {
        Requests.Clear();
        Tracked = null;
    }

    private bool SharesParameter(TweakRequest request) => request.Effect.CustomExposedParameter == Applied.CustomExposedParameter;
}
