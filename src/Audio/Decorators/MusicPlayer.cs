namespace Tovin.NuvoAudio.Runtime;

/// <summary>Makes its play the background music and runs the transition from the previous one.</summary>
public class MusicPlayer(AudioPlayer instance) : AudioPlayerDecorator(instance)
{
    private static AudioPlayer? currentBGMPlayer;

    // The music that waits for the current one to fade out. There is at most one.
    private static MusicPlayer? waitingMusic;

    private static int changes;

    private Transition transition;
    private StopMode stopMode;
    private float overrideFade = FadeData.UseClipSetting;
    private bool isHandedOver;

    static MusicPlayer() => App.Ended += CleanUp;

    /// <inheritdoc cref="NuvoAudio.OnBGMChanged"/>
    public static event Action<IAudioPlayer?>? OnBGMChanged;

    public static AudioPlayer? CurrentBGMPlayer
    {
        get => currentBGMPlayer;
        private set
        {
            if (ReferenceEquals(currentBGMPlayer, value))
                return;
            currentBGMPlayer = value;
            // A listener may change the music, which notifies all listeners again: the rest of this round is then outdated.
            Callbacks.Run(ref OnBGMChanged, ++changes, static (listener, change) =>
            {
                if (change == changes)
                    listener(currentBGMPlayer?.GetInstanceWrapper());
            });
        }
    }

    public bool IsWaitingForTransition => waitingMusic == this;

    /// <summary>The transition will neither wait nor fade, or there is nothing to replace.</summary>
    internal bool StartsAtOnce => isHandedOver || currentBGMPlayer == null || transition == Transition.Immediate;

    public static void CleanUp()
    {
        OnBGMChanged = null;
        currentBGMPlayer = null;
        waitingMusic = null;
    }

    public override void UpdateInstance(AudioPlayer newInstance)
    {
        // The same music goes on, so the successor inherits the role without a transition or an event.
        if (ReferenceEquals(currentBGMPlayer, InstanceOrNull))
            currentBGMPlayer = newInstance;
        isHandedOver = true;
        base.UpdateInstance(newInstance);
    }

    public override void Recycle()
    {
        bool wasCurrent = ReferenceEquals(currentBGMPlayer, InstanceOrNull);
        if (IsWaitingForTransition)
            waitingMusic = null;
        base.Recycle();
        transition = Transition.Default;
        stopMode = StopMode.Stop;
        overrideFade = FadeData.UseClipSetting;
        if (wasCurrent)
            CurrentBGMPlayer = null;
    }

    /// <summary>Makes this the current music again after a pause, unless another one is about to take over.</summary>
    internal void Resume()
    {
        if (IsActive && waitingMusic == null)
            CurrentBGMPlayer = InstanceOrNull;
    }

    internal void SetTransition(Transition transition, StopMode stopMode, float overrideFade)
    {
        this.transition = transition;
        this.stopMode = stopMode;
        this.overrideFade = Finite.Or(overrideFade, FadeData.UseClipSetting);
    }

    /// <summary>Replaces the current background music and writes the fade-in that goes with the transition into the player's preference.</summary>
    internal void DoTransition(ref PlaybackPreference pref)
    {
        if (isHandedOver || !IsActive)
            return;
        if (currentBGMPlayer != null)
            pref.SetNextFadeIn(GetFadeIn());

        // Ending a play invokes game code, which may end this play too: hence the repeated checks.
        MusicPlayer? superseded = waitingMusic;
        waitingMusic = null;
        if (superseded != this)
            superseded?.InstanceOrNull?.EndPlaying();
        if (IsActive && currentBGMPlayer != null && currentBGMPlayer != InstanceOrNull && StopCurrentPlayer(currentBGMPlayer))
            return;
        if (IsActive)
            CurrentBGMPlayer = InstanceOrNull;
    }

    private float GetFadeIn() => transition switch
    {
        Transition.Immediate or Transition.OnlyFadeOut => FadeData.Immediate,
        Transition.Default or Transition.OnlyFadeIn or Transition.CrossFade => overrideFade,
        _ => throw new ArgumentOutOfRangeException(nameof(transition), transition, "Unknown music transition."),
    };

    /// <summary>True when this music takes over only after the current one has stopped.</summary>
    private bool StopCurrentPlayer(AudioPlayer current)
    {
        float fadeOut = transition is Transition.Immediate or Transition.OnlyFadeIn ? FadeData.Immediate : overrideFade;
        bool waits = transition is Transition.Default or Transition.OnlyFadeOut && current.IsPlaying;
        if (waits)
            waitingMusic = this;
        current.Stop(fadeOut, stopMode, waits ? () => FinishTransition(current) : null);
        return waits;
    }

    private void FinishTransition(AudioPlayer replaced)
    {
        if (IsWaitingForTransition)
        {
            waitingMusic = null;
            CurrentBGMPlayer = InstanceOrNull;
        }
        else if (waitingMusic == null && ReferenceEquals(currentBGMPlayer, replaced))
        {
            // This music ended while it waited, and the one it paused or muted is no longer heard.
            CurrentBGMPlayer = null;
        }
    }
}
