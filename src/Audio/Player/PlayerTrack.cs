namespace Tovin.NuvoAudio.Runtime;

/// <summary>A player's three faders and the mixer track that their product is written to.</summary>
internal sealed class PlayerTrack(AudioPlayer player)
{
    private const string SendSuffix = "_Effect";

    private string? trackName, sendName;
    private float decibels;

    /// <summary>The volume of the clip with its fades.</summary>
    public Fader ClipVolume { get; } = new(AudioPlayer.DefaultClipVolume, player);

    /// <summary>The volume set through the handle.</summary>
    public Fader TrackVolume { get; } = new(AudioPlayer.DefaultTrackVolume, player);

    public Fader AudioTypeVolume { get; } = new(AudioConstant.FullVolume, player);

    /// <summary>The clip volume of the player that has handed over to this one.</summary>
    public Fader? PreviousClipVolume { get; private set; }

    /// <summary>The borrowed track. The source's output is no record of it: game code can overwrite that.</summary>
    public MixerGroup? Group { get; private set; }

    public AudioTrackType Type { get; private set; }

    public EffectType Effects { get; private set; }

    public string? VolumeParaName => Effects == EffectType.None ? trackName : sendName ??= trackName + SendSuffix;

    /// <summary>Sets the faders for a start or resume, without writing the volume.</summary>
    public void Prepare(float audioTypeVolume)
    {
        if (!Numbers.Near(audioTypeVolume, AudioConstant.FullVolume) && !AudioTypeVolume.IsFading)
            AudioTypeVolume.Complete(audioTypeVolume, updateBus: false);
        ClipVolume.Complete(0, updateBus: false);
    }

    public void StepFades()
    {
        ClipVolume.Step();
        TrackVolume.Step();
        AudioTypeVolume.Step();
    }

    /// <summary>Goes on with the fades of the player that has handed over to this one.</summary>
    public void Continue(PlayerTrack other)
    {
        TrackVolume.Continue(other.TrackVolume);
        AudioTypeVolume.Continue(other.AudioTypeVolume);
        PreviousClipVolume = other.ClipVolume;
    }

    /// <summary>
    /// Takes a track and routes it through the effects that are set for the sound's type. Without a free track, the source carries the volume and
    /// only the master volume reaches the sound.
    /// </summary>
    public void Borrow()
    {
        Type = player.IsDominator ? AudioTrackType.Dominator : AudioTrackType.Generic;
        Group = AudioPlayer.MixerPool.GetTrack(Type);
        trackName = Group?.Name;
        player.AudioSource.Output = Group ?? SoundManager.Instance.MasterGroup;
        UpdateVolume();
        if (Type == AudioTrackType.Generic && SoundManager.Instance.TryGetAudioTypePref(player.AudioType, out IAudioPlaybackPref? typePref))
            SetEffect(typePref.EffectType, SetEffectMode.Add);
    }

    /// <summary>Resets the faders and returns the track silenced.</summary>
    public void Release()
    {
        ClipVolume.Complete(AudioPlayer.DefaultClipVolume, updateBus: false);
        TrackVolume.Complete(AudioPlayer.DefaultTrackVolume, updateBus: false);
        AudioTypeVolume.Complete(AudioConstant.FullVolume, updateBus: false);
        UpdateVolume();
        if (Group is not null)
            AudioPlayer.MixerPool.ReturnTrack(Type, Group);
        PreviousClipVolume = null;
        Group = null;
        Type = AudioTrackType.Generic;
        Effects = EffectType.None;
        trackName = null;
        sendName = null;
    }

    public void UpdateVolume()
    {
        float volume = ClipVolume.Current * TrackVolume.Current * AudioTypeVolume.Current;
        if (Group is not null)
        {
            decibels = volume.ToDecibel().ClampDecibel(allowBoost: true);
            Group.Mixer.SafeSetFloat(VolumeParaName, decibels);
        }
        else if (player.IsPlaying)
        {
            player.AudioSource.Volume = volume.ClampNormalize();
        }
    }

    /// <summary>While any effect is set, the volume is on the track's effect send and the track's own output is silent.</summary>
    public void SetEffect(EffectType effect, SetEffectMode mode)
    {
        if (Group is null)
            return;
        string? previousName = VolumeParaName;
        Effects = Effects.With(effect, mode);
        if (VolumeParaName != previousName)
            Group.Mixer.ChangeChannel(previousName, VolumeParaName, decibels);
    }
}
