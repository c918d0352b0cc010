using System.Collections;

namespace Tovin.NuvoAudio.Runtime;

/// <summary>
/// Moves mixer parameters over time. Per effect type it follows the most intense request in force,
/// and returns the parameter to rest after the last one with an automatic end.
/// </summary>
public class EffectAutomationHelper(StageBehaviour component, Mixer? mixer) : CoroutineBehaviour(component), IAutoResetWaitable
{
    private const string MainTrack = "Main", DominatedTrack = "Main_Dominated";
    private const float NoDefaultValue = -1;

    private readonly Dictionary<EffectType, Tweaker> tweakers = [];
    private EffectType latestEffect;
    private bool isDominated;

    /// <summary>The value at which the parameter of an effect type rests; -1 for a type that has none.</summary>
    public static float GetEffectDefaultValue(EffectType effectType) => effectType switch
    {
        EffectType.Volume => AudioConstant.FullDecibelVolume,
        EffectType.LowPass => Effect.Defaults.LowPass,
        EffectType.HighPass => Effect.Defaults.HighPass,
        _ => NoDefaultValue,
    };

    /// <summary>Empty when the effect has no parameter. The secondary parameter of a four-pole filter has a "2" appended.</summary>
    public static string GetEffectParameterName(Effect effect, out bool hasSecondaryParameter)
    {
        hasSecondaryParameter = effect.Type is EffectType.LowPass or EffectType.HighPass
            && SoundManager.Instance.Setting.AudioFilterSlope == FilterSlope.FourPole;
        if (effect is { Type: EffectType.Volume, IsDominator: false })
            Log.Error($"{Utility.LogTitle}{effect.Type} is only supported on Dominator");
        return PrimaryName(effect);
    }

    /// <summary>Applies a request; one of type None resets all effects.</summary>
    /// <param name="onReset">Invoked when no request of the type is left, or with <see cref="EffectType.All"/> when a reset has finished.</param>
    public void SetEffectTrackParameter(Effect effect, Action<EffectType>? onReset)
    {
        latestEffect = effect.Type;
        if (effect.Type == EffectType.None)
        {
            ResetAllEffect(effect.Fading, onReset);
            return;
        }

        if (!tweakers.TryGetValue(effect.Type, out Tweaker? tweaker))
            tweakers.Add(effect.Type, tweaker = new Tweaker());
        tweaker.OnReset += onReset;
        if (!tweaker.Add(effect))
            return;
        // Before the tween reads its start value: the dominated group is at -80 dB until the switch.
        if (effect.IsDominator)
            SwitchMainTrackMode(isDominatorActive: true);
        tweaker.IsTweaking = true;
        StartCoroutineAndReassign(Track(tweaker), ref tweaker.Coroutine);
    }

    public Wait Until(Func<bool> condition) => AttachEnd(Wait.Until(condition), condition);

    public Wait While(Func<bool> condition) => AttachEnd(Wait.While(condition), () => !condition());

    public Wait ForSeconds(float seconds)
    {
        seconds = Finite.Or(seconds, 0);
        float end = Time.Now + seconds;
        return AttachEnd(Wait.Seconds(seconds), () => Time.Now >= end);
    }

    /// <summary>0 when the parameter cannot be read.</summary>
    public float GetCurrentValue(Effect effect) => TryGetCurrentValue(effect, out float value) ? value : 0;

    public bool TryGetCurrentValue(Effect effect, out float value) => TryRead(GetEffectParameterName(effect, out _), effect.Type, out value);

    internal bool IsAtRest(EffectType effectType) =>
        !tweakers.TryGetValue(effectType, out Tweaker? tweaker)
        || !mixer.SafeGetFloat(PrimaryName(tweaker.Applied), out float value)
        || value == GetEffectDefaultValue(effectType);

    private static string PrimaryName(Effect effect) => effect.Type switch
    {
        EffectType.Volume when effect.IsDominator => DominatedTrack,
        EffectType.LowPass => effect.IsDominator ? "Main_LowPass" : "Effect_LowPass",
        EffectType.HighPass => effect.IsDominator ? "Main_HighPass" : "Effect_HighPass",
        EffectType.Custom => effect.CustomExposedParameter ?? "",
        _ => "",
    };

    private bool TryRead(string name, EffectType effectType, out float value)
    {
        if (mixer.SafeGetFloat(name, out value))
            return true;
        // A mixer that was unloaded with its package has nothing left to reset.
        if (EngineObject.IsAlive(mixer))
            Log.Error($"{Utility.LogTitle}Can't get exposed parameter of {effectType}");
        return false;
    }

    private Wait AttachEnd(Wait instruction, Func<bool> end)
    {
        if (latestEffect == EffectType.None)
            Log.Warning($"{Utility.LogTitle}AutoResetWaitable on {latestEffect} is not supported.");
        else
            tweakers.GetValueOrDefault(latestEffect)?.AttachToLatest(end);
        return instruction;
    }

    private IEnumerator Track(Tweaker tweaker)
    {
        Routine coroutine = tweaker.Coroutine!;
        while (tweaker.Requests.Count > 0)
        {
            Effect effect = tweaker.TrackMostIntense();
            foreach (object? frame in Tweak(effect, effect.Value, effect.Fading.FadeIn, effect.Fading.FadeInEase))
                yield return frame;
            tweaker.HasArrived = true;
            // A tween without a fade ends inside the request, before the caller could attach an end.
            yield return null;

            TweakRequest request = tweaker.Tracked!;
            if (request.End != null && !request.IsFinished())
                yield return Wait.Until(request.IsFinished);
            tweaker.RemoveExpired();

            // The conditions are game code and may have made a request that replaced this coroutine.
            if (!coroutine.IsRunning)
                yield break;
            tweaker.RemoveTracked();
            if (request.End == null || tweaker.HasRequestForAppliedParameter())
                continue;
            foreach (object? frame in TweakToRest(effect, effect.Fading))
                yield return frame;
        }

        Finish(tweaker);
    }

    private void ResetAllEffect(Fading fading, Action<EffectType>? onResetFinished)
    {
        // Outside a domination its parameters are off, and moving "Main_Dominated" to 0 dB would double the output.
        if (!isDominated && tweakers.Values.Any(static tweaker => tweaker.Applied.IsDominator))
        {
            Callbacks.Run(onResetFinished, EffectType.All);
            return;
        }

        // Copied: a reset without a fade invokes callbacks, which may make new requests.
        Tweaker[] readable = [.. tweakers.Values.Where(tweaker => TryGetCurrentValue(tweaker.Applied, out _))];
        int remaining = readable.Length;
        // The main output moves back with the last one: before that, "Main_Dominated" must not reach 0 dB beside it.
        foreach (Tweaker tweaker in readable)
            tweaker.IsTweaking = true;
        foreach (Tweaker tweaker in readable)
        {
            tweaker.Clear();
            StartCoroutineAndReassign(Reset(tweaker), ref tweaker.Coroutine);
        }

        IEnumerator Reset(Tweaker tweaker)
        {
            foreach (object? frame in TweakToRest(tweaker.Applied, fading))
                yield return frame;
            Finish(tweaker);
            if (--remaining == 0)
                Callbacks.Run(onResetFinished, EffectType.All);
        }
    }

    private void Finish(Tweaker tweaker)
    {
        tweaker.IsTweaking = false;
        if (isDominated && !tweakers.Values.Any(static other => other.IsTweaking))
            SwitchMainTrackMode(isDominatorActive: false);
        Action<EffectType>? onReset = tweaker.OnReset;
        tweaker.OnReset = null;
        Callbacks.Run(onReset, tweaker.Applied.Type);
    }

    private IEnumerable TweakToRest(Effect effect, Fading fading) => Tweak(effect, GetEffectDefaultValue(effect.Type), fading.FadeOut, fading.FadeOutEase);

    /// <summary>Moves the effect's parameter from its current value, yielding once a frame.</summary>
    private IEnumerable Tweak(Effect effect, float to, float fadeTime, Ease ease)
    {
        string name = GetEffectParameterName(effect, out bool hasSecondaryParameter);
        string? secondaryName = hasSecondaryParameter ? name + "2" : null;
        TryRead(name, effect.Type, out float from);
        if (from == to)
            yield break;
        for (float elapsed = 0; elapsed < fadeTime;)
        {
            elapsed += Utility.GetDeltaTime();
            Write(ease.Interpolate(from, to, elapsed / fadeTime));
            yield return null;
        }

        Write(to);

        void Write(float value)
        {
            mixer.SafeSetFloat(name, value);
            mixer.SafeSetFloat(secondaryName, value);
        }
    }

    private void SwitchMainTrackMode(bool isDominatorActive)
    {
        // Switching again would undo a ducking that is in force.
        if (isDominated == isDominatorActive)
            return;
        isDominated = isDominatorActive;
        if (isDominatorActive)
            mixer.ChangeChannel(MainTrack, DominatedTrack, AudioConstant.FullDecibelVolume);
        else
            mixer.ChangeChannel(DominatedTrack, MainTrack, AudioConstant.FullDecibelVolume);
    }
}
