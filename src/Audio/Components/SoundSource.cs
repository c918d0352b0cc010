namespace Tovin.NuvoAudio;

/// <summary>Plays one sound from a scene object, by default whenever the component is enabled.</summary>
public class SoundSource : StageBehaviour
{
    [Stored] internal bool _onlyPlayOnce = false;
    [Stored] internal bool _playOnEnable = true;
    [Stored] internal bool _stopOnDisable = false;
    [Stored] internal float _overrideFadeOut = FadeData.UseClipSetting;
    [Stored] internal SoundID _sound = default;
    [Stored] internal PlaybackGroup? _overrideGroup = null;
    [Stored] internal PositionMode _positionMode = PositionMode.Global;
    [Stored] internal float _delay = 0;

    // Identifies the play that is wanted, among those that still wait for their bank.
    private int latestRequest;

    public enum PositionMode
    {
        Global,
        FollowSceneObject,
        /// <summary>Where the object is when the play is asked for. If you only place it after that, use <see cref="FollowSceneObject"/> instead.</summary>
        StayHere,
    }

    /// <summary>The handle of the latest play; null before the first one has got its bank.</summary>
    public IAudioPlayer? CurrentPlayer { get; private set; }

    public bool IsPlaying => CurrentPlayer?.IsPlaying ?? false;

    public new bool IsActive => CurrentPlayer?.IsActive ?? false;

    private IAudioPlayer? ActivePlayer => IsActive ? CurrentPlayer : null;

    private IAudioPlayer? PlayingPlayer => IsPlaying ? CurrentPlayer : null;

    /// <summary>Stops the current play and starts a new one, placed as the position mode says. Failures are logged.</summary>
    public void Play() => PlayAfter(0);

    public void PlayGlobally() => Play(Utility.GloballyPlayedPosition);

    public void Play(Transform? followTarget) => PlayAsync(followTarget, Utility.GloballyPlayedPosition, delay: 0).Forget();

    public void Play(Vector3 position) => PlayAsync(followTarget: null, position, delay: 0).Forget();

    public void Stop() => Stop(FadeData.UseClipSetting);

    public void Stop(float fadeTime) => ActivePlayer?.Stop(fadeTime);

    public void Pause() => Pause(FadeData.UseClipSetting);

    public void Pause(float fadeTime) => ActivePlayer?.Pause(fadeTime);

    public void UnPause() => UnPause(FadeData.UseClipSetting);

    public void UnPause(float fadeTime) => ActivePlayer?.UnPause(fadeTime);

    /// <summary>Ignored unless the sound is playing, so also in the frame of <see cref="Play()"/>.</summary>
    public void SetVolume(float vol) => SetVolume(vol, 0);

    public void SetVolume(float vol, float fadeTime) => PlayingPlayer?.SetVolume(vol, fadeTime);

    /// <inheritdoc cref="SetVolume(float)"/>
    public void SetPitch(float pitch) => SetPitch(pitch, 0);

    public void SetPitch(float pitch, float fadeTime) => PlayingPlayer?.SetPitch(pitch, fadeTime);

    protected override void OnEnabled()
    {
        if (!_playOnEnable)
            return;
        PlayAfter(_delay);
        if (_onlyPlayOnce)
            _playOnEnable = false;
    }

    protected override void OnDisabled()
    {
        if (!_stopOnDisable || SoundManager.Current is null)
            return;
        // Includes a play that has not started yet, which would otherwise outlive its object.
        latestRequest++;
        Stop(_overrideFadeOut);
    }

    private void PlayAfter(float delay)
    {
        Transform? followTarget = _positionMode == PositionMode.FollowSceneObject ? Transform : null;
        Vector3 position = _positionMode == PositionMode.StayHere ? Transform.Position : Utility.GloballyPlayedPosition;
        PlayAsync(followTarget, position, delay).Forget();
    }

    private async Task PlayAsync(Transform? followTarget, Vector3 position, float delay)
    {
        int request = ++latestRequest;
        Stop();
        // An end callback has already started another play.
        if (request != latestRequest)
            return;
        IPlayableValidator? validator = _overrideGroup.OrNull();
        IAudioPlayer player = await (followTarget is null ? NuvoAudio.Play(_sound, position, validator) : NuvoAudio.Play(_sound, followTarget, validator));
        if (request != latestRequest)
        {
            player.Stop();
            return;
        }

        CurrentPlayer = player;
        if (delay > 0)
            player.SetDelay(delay);
    }
}
