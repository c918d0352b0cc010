namespace Tovin.NuvoAudio;

public static partial class Utility
{
    public static float GetCurveDefaultValue(AudioCurve curveType) => curveType == AudioCurve.ReverbZoneMix ? AudioConstant.DefaultReverZoneMix : 0;

    /// <summary>True for a missing or empty curve, and for a single key at the default value.</summary>
    public static bool IsDefaultCurve(this Curve? curve, float defaultValue) =>
        curve is null or { Count: 0 } || (curve.Count == 1 && curve[0].Value == defaultValue);

    /// <summary>Sets a distance curve on the source; a default curve resets the plain value instead.</summary>
    public static void SetCustomCurveOrResetDefault(this AudioEmitter audioSource, Curve? curve, AudioCurve curveType)
    {
        float defaultValue = GetCurveDefaultValue(curveType);
        if (curveType == AudioCurve.CustomRolloff)
            Log.Error($"{LogTitle}Don't use this method on {curveType}, please use RolloffMode to detect if is default or not");
        else if (!curve.IsDefaultCurve(defaultValue))
            audioSource.SetCurve(curveType, curve);
        else if (curveType == AudioCurve.SpatialBlend)
            audioSource.SpatialBlend = defaultValue;
        else if (curveType == AudioCurve.ReverbZoneMix)
            audioSource.ReverbZoneMix = defaultValue;
        else if (curveType == AudioCurve.Spread)
            audioSource.Spread = defaultValue;
    }

    /// <summary>Null, with a warning, for a component that is not one of the engine's six filters.</summary>
    public static IAudioEffectModifier? CreateAudioEffectProxy<T>(T? component) where T : Component
    {
        IAudioEffectModifier? proxy = component.OrNull() switch
        {
            HighPassFilter filter => new AudioHighPassFilterProxy(filter),
            LowPassFilter filter => new AudioLowPassFilterProxy(filter),
            ReverbFilter filter => new AudioReverbFilterProxy(filter),
            DistortionFilter filter => new AudioDistortionFilterProxy(filter),
            EchoFilter filter => new AudioEchoFilterProxy(filter),
            ChorusFilter filter => new AudioChorusFilterProxy(filter),
            _ => null,
        };
        if (proxy == null)
            Log.Warning($"{LogTitle}No proxy implementation found for {typeof(T).Name}");
        return proxy;
    }

    /// <summary>Null, with a warning, for an unknown proxy.</summary>
    public static Type? GetFilterTypeFromProxy(IAudioEffectModifier? proxy)
    {
        // The proxies derive from AudioFilterProxy<TFilter>.
        Type? filterType = proxy?.GetType().BaseType!.GenericTypeArguments.FirstOrDefault();
        if (filterType == null)
            Log.Warning($"{LogTitle}No filter type mapping found for {proxy?.GetType().Name}");
        return filterType;
    }
}
