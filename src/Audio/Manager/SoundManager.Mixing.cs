using System.Collections;

namespace Tovin.NuvoAudio.Runtime;

public partial class SoundManager
{
    private const string MasterParameter = "Master";

    internal readonly Dictionary<NuvoAudioType, AudioTypePlaybackPreference> _auidoTypePref = [];

    private EffectAutomationHelper? automationHelper, dominatorAutomationHelper;
    private Routine? masterVolumeCoroutine;

    public void InitializeAudioTypePreferences() => Utility.ForeachConcreteAudioType(new PlaybackPrefInitializer(_auidoTypePref));

    /// <summary>False for None, All and combinations of types.</summary>
    public bool TryGetAudioTypePref(NuvoAudioType audioType, [NotNullWhen(true)] out IAudioPlaybackPref? result)
    {
        result = _auidoTypePref.GetValueOrDefault(audioType);
        return result != null;
    }

    /// <inheritdoc cref="NuvoAudio.SetVolume(NuvoAudioType, float, float)"/>
    public void SetVolume(float vol, NuvoAudioType targetType, float fadeTime)
    {
        if (!IsMeaningful(targetType, nameof(SetVolume)) || !Finite.Check(vol))
            return;
        fadeTime = Finite.Or(fadeTime, 0);
        if (targetType.ConvertEverythingFlag() == NuvoAudioType.All)
        {
            SetMasterVolume(vol, fadeTime);
            return;
        }

        SetPlaybackPrefByType(targetType, vol, AudioTypePlaybackPreference.OnSetVolume);
        ForEachPlayer(targetType, (vol, fadeTime), static (player, to) => player.SetAudioTypeVolume(to.vol, to.fadeTime));
    }

    /// <inheritdoc cref="NuvoAudio.SetPitch(NuvoAudioType, float, float)"/>
    public void SetPitch(float pitch, NuvoAudioType targetType, float fadeTime)
    {
        if (!IsMeaningful(targetType, nameof(SetPitch)) || !Finite.Check(pitch))
            return;
        fadeTime = Finite.Or(fadeTime, 0);
        SetPlaybackPrefByType(targetType, pitch, AudioTypePlaybackPreference.OnSetpitch);
        ForEachPlayer(targetType, (pitch, fadeTime), static (player, to) => ((IAudioPlayer)player).SetPitch(to.pitch, to.fadeTime));
    }

    public IAutoResetWaitable SetEffect(Effect effect) => SetEffect(NuvoAudioType.All, effect);

    /// <inheritdoc cref="NuvoAudio.SetEffect"/>
    public IAutoResetWaitable SetEffect(NuvoAudioType targetType, Effect effect)
    {
        EffectAutomationHelper? helper = effect.IsDominator ? dominatorAutomationHelper : automationHelper;
        // An incomplete template has been reported already; the caller still needs something to chain on.
        if (helper == null)
            return new EffectAutomationHelper(this, mixer: null);
        if (effect.IsDominator)
        {
            helper.SetEffectTrackParameter(effect, onReset: null);
        }
        else if (effect.Type == EffectType.None)
        {
            SetPlayerEffect(targetType, EffectType.None, SetEffectMode.Override);
            helper.SetEffectTrackParameter(effect, onReset: null);
        }
        else
        {
            if (!effect.IsDefault())
                SetPlayerEffect(targetType, effect.Type, SetEffectMode.Add);
            helper.SetEffectTrackParameter(effect, effectType => RemoveEffectAtRest(targetType, effectType));
        }

        return helper;
    }

    internal bool TryGetMasterVolume(out float vol)
    {
        bool isExposed = AudioMixer.SafeGetFloat(MasterParameter, out float decibels);
        vol = decibels.ToNormalizeVolume();
        return isExposed;
    }

    internal void SetMasterVolume(float targetVol, float fadeTime)
    {
        // Also for a change without a fade, which the older fade would overwrite in the next frame.
        this.SafeStopCoroutine(masterVolumeCoroutine);
        float target = targetVol.ToDecibel();
        if (!AudioMixer.SafeGetFloat(MasterParameter, out float current) || current == target)
            return;
        if (fadeTime == 0)
            AudioMixer.SafeSetFloat(MasterParameter, target);
        else
            this.StartCoroutineAndReassign(FadeMasterVolume(current, target, fadeTime), ref masterVolumeCoroutine);
    }

    internal void SetPlayerEffect(NuvoAudioType targetType, EffectType effectType, SetEffectMode mode)
    {
        var change = new AudioTypePlaybackPreference.SetEffectParameter(effectType, mode);
        SetPlaybackPrefByType(targetType, change, AudioTypePlaybackPreference.OnSetEffect);
        ForEachPlayer(targetType, change, static (player, change) =>
        {
            if (!player.IsDominator)
                player.SetTrackEffect(change.EffectType, change.Mode);
        });
    }

    private static bool IsMeaningful(NuvoAudioType targetType, string operation)
    {
        if (targetType == NuvoAudioType.None)
            Log.Warning($"{Utility.LogTitle}{operation} with {targetType} is meaningless");
        return targetType != NuvoAudioType.None;
    }

    // After a reset request or an automatic end. A request without an end leaves the parameter set, and the players stay routed through it.
    private void RemoveEffectAtRest(NuvoAudioType targetType, EffectType effectType)
    {
        if (automationHelper!.IsAtRest(effectType))
            SetPlayerEffect(targetType, effectType, SetEffectMode.Remove);
    }

    private IEnumerator FadeMasterVolume(float from, float to, float fadeTime)
    {
        Ease ease = from < to ? FadeInEase : FadeOutEase;
        for (float elapsed = 0; elapsed < fadeTime;)
        {
            yield return null;
            elapsed += Utility.GetDeltaTime();
            AudioMixer.SafeSetFloat(MasterParameter, elapsed < fadeTime ? ease.Interpolate(from, to, elapsed / fadeTime) : to);
        }
    }

    private void SetPlaybackPrefByType<T>(NuvoAudioType targetType, T parameter, Action<AudioTypePlaybackPreference, T> onModifyPref) =>
        Utility.ForeachConcreteAudioType(new PlaybackPrefSetter<T>(targetType, _auidoTypePref, onModifyPref, parameter));

    /// <summary>Also reaches players that have handed over and only fade out. The command must not invoke game code.</summary>
    private void ForEachPlayer<T>(NuvoAudioType targetType, T argument, Action<AudioPlayer, T> command)
    {
        IReadOnlyList<AudioPlayer> players = GetCurrentAudioPlayers();
        for (int i = 0; i < players.Count; i++)
        {
            if (players[i].IsActive && targetType.Contains(players[i].AudioType))
                command(players[i], argument);
        }
    }
}
