namespace Tovin.NuvoAudio;

/// <summary>Limits how many plays are active at once, and refuses a sound that has just started at the same place (comb filtering).</summary>
public class DefaultPlaybackGroup : PlaybackGroup
{
    public const float DefaultCombFilteringTime = RuntimeSetting.FactorySettings.CombFilteringPreventionInSeconds;

    [Stored] internal MaxPlayableCountRule _maxPlayableCount = -1;
    [Stored] internal CombFilteringRule _combFilteringTime = DefaultCombFilteringTime;
    [Stored] internal bool _ignoreCombFilteringIfSameFrame = false;
    [Stored] internal float _ignoreIfDistanceIsGreaterThan = 0.1f;
    [Stored] internal bool _logCombFilteringWarning = true;

    private Action<SoundID>? decreasePlayingCount;

    /// <summary>The plays that this group accepted and that have not ended. Plays of child groups do not count.</summary>
    internal int CurrentPlayingCount { get; private set; }

    public override void OnGetPlayer(IAudioPlayer player)
    {
        CurrentPlayingCount++;
        player.OnEnd(decreasePlayingCount ??= _ => CurrentPlayingCount--);
    }

    protected override IEnumerable<IRule> InitializeRules()
    {
        yield return Initialize(_maxPlayableCount, IsPlayableLimitNotReached);
        yield return Initialize(_combFilteringTime, HasPassedCombFilteringRule);
    }

    protected virtual bool IsPlayableLimitNotReached(SoundID id, Vector3 position) =>
        _maxPlayableCount.Value <= 0 || CurrentPlayingCount < _maxPlayableCount.Value;

    protected virtual bool HasPassedCombFilteringRule(SoundID id, Vector3 position)
    {
        if (_combFilteringTime.Value <= 0
            || !SoundManager.Instance.TryGetPreviousPlayerFromCombFilteringPreventer(id, out AudioPlayer? previousPlayer)
            || HasPassedCombFilteringRule(previousPlayer, position))
        {
            return true;
        }

        if (_logCombFilteringWarning)
            Log.Warning($"{Utility.LogTitle}One of the plays of Audio:{id.ToName().ToWhiteBold()} was rejected by the [Comb Filtering Time] rule.");
        return false;
    }

    protected bool HasPassedCombFilteringRule(AudioPlayer previousPlayer, Vector3 position)
    {
        int elapsed = TimeExtension.UnscaledCurrentFrameBeganTime - previousPlayer.PlaybackStartingTime;
        bool isSameFrame = previousPlayer.PlaybackStartingTime == 0 || elapsed == 0;
        if (isSameFrame ? _ignoreCombFilteringIfSameFrame : elapsed >= TimeExtension.SecToMs((double)_combFilteringTime.Value))
            return true;

        Vector3 previousPosition = previousPlayer.PlayingPosition;
        bool isGlobal = Utility.IsPlayedGlobally(position);
        if (isGlobal != Utility.IsPlayedGlobally(previousPosition))
            return _ignoreIfDistanceIsGreaterThan > 0;
        return !isGlobal && Vector3.DistanceSquared(position, previousPosition) > _ignoreIfDistanceIsGreaterThan * _ignoreIfDistanceIsGreaterThan;
    }
}
