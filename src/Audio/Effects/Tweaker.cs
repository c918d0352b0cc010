namespace Tovin.NuvoAudio.Runtime;

/// <summary>The requests in force for one effect type, and the state of the coroutine that follows them.</summary>
internal sealed class Tweaker
{
    public Routine? Coroutine;

    private long sequence;

    /// <summary>In ascending order of intensity.</summary>
    public List<ITweakingWaitable> WaitableList { get; } = [];

    public bool IsTweaking { get; set; }

    /// <summary>The request made last, to which an automatic end is attached.</summary>
    public ITweakingWaitable? Latest { get; private set; }

    /// <summary>The request that the parameter follows; null while it returns to rest.</summary>
    public ITweakingWaitable? Tracked { get; private set; }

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
        if (HasArrived && Tracked is TweakingWaitableBase)
            RemoveTracked();
        bool takesOver = Tracked == null || effect.IsMoreIntenseThan(WaitableList[^1].Effect);
        Latest = new TweakingWaitableBase(effect, sequence++);
        int index = WaitableList.Count;
        while (index > 0 && WaitableList[index - 1].CompareTo(Latest) > 0)
            index--;
        WaitableList.Insert(index, Latest);
        return takesOver;
    }

    /// <summary>Does nothing when the latest request has already left the list.</summary>
    public void AttachToLatest(TweakingWaitableDecorator end)
    {
        int index = WaitableList.IndexOf(Latest!);
        if (index < 0)
            return;
        if (Latest is not TweakingWaitableBase request)
        {
            Log.Error(Utility.LogTitle + "The latest waitable isn't the base type:TweakingWaitableBase");
            return;
        }

        end.AttachTo(request);
        if (ReferenceEquals(Tracked, request))
            Tracked = end;
        WaitableList[index] = end;
        Latest = end;
    }

    public Effect TrackMostIntense()
    {
        Tracked = WaitableList[^1];
        HasArrived = false;
        Applied = Tracked.Effect;
        return Applied;
    }

    public void RemoveTracked()
    {
        // A request without an end is final: older ones that it interrupted must not come back after it.
        if (Tracked is TweakingWaitableBase final)
            WaitableList.RemoveAll(other => other is TweakingWaitableBase older && older.Sequence < final.Sequence && SharesParameter(older));
        WaitableList.Remove(Tracked!);
        Tracked = null;
    }

    /// <summary>Drops the waiting requests whose automatic end has come, so that they do not play out late.</summary>
    public void RemoveExpired()
    {
        // Copied: a condition is game code and may change the list.
        foreach (ITweakingWaitable request in WaitableList.ToArray())
        {
            if (!ReferenceEquals(request, Tracked) && request.IsFinished())
                WaitableList.Remove(request);
        }
    }

    public bool HasRequestForAppliedParameter() => WaitableList.Exists(SharesParameter);

    public void Clear()
    {
        WaitableList.Clear();
        Tracked = null;
    }

    private bool SharesParameter(ITweakingWaitable request) => request.Effect.CustomExposedParameter == Applied.CustomExposedParameter;
}
