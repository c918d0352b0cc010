namespace GAS.Runtime;

/// <summary>One entity's instance of a timeline ability. It plays the timeline while it is active.</summary>
public abstract class TimelineAbilitySpecT<T> : AbilitySpec<T> where T : AbstractAbility
{
    protected readonly TimelineAbilityPlayer<T> _player;

    // Playback speed from the owner's attribute, or 0 if none was read. Kept between activations.
    private float speed;

    private int targetLife;

    protected TimelineAbilitySpecT(T ability, AbilitySystemComponent owner) : base(ability, owner) => _player = new TimelineAbilityPlayer<T>(this);

    /// <summary>The main target, which target catchers use. Set it before activating the ability. Cleared a minute after the owner was destroyed.</summary>
    public AbilitySystemComponent? Target { get; private set; }

    /// <summary>The target for catchers. Null once its pool has given it to its next owner, whom this use of the ability must not hit.</summary>
    internal AbilitySystemComponent? AimedTarget => Target is { IsDisabled: false } && Target.LifeNumber != targetLife ? null : Target;

    public void SetAbilityTarget(AbilitySystemComponent? mainTarget)
    {
        Target = mainTarget;
        targetLife = mainTarget is null ? 0 : mainTarget.LifeNumber;
    }

    public override void ActivateAbility(params object[] args)
    {
        // A game may aim once for many uses. This one is meant for the target's present owner.
        SetAbilityTarget(Target);
        if (!_player.IsPlaying
            && _player.AbilityAsset is { originalSpeedPlayback: true } asset
            && Owner.GetAttributeCurrentValue(asset.attributeName) is { } value and > 0)
            speed = value;
        _player.Play();
    }

    public override void CancelAbility() => _player.Stop();

    public override void EndAbility() => _player.Stop();

    internal override void ForgetTargets()
    {
        base.ForgetTargets();
        Target = null;
    }

    protected override void AbilityTick() => _player.Tick(speed > 0 ? speed * GameplayAbilitySystem.GAS.Speed : GameplayAbilitySystem.GAS.Speed);
}
