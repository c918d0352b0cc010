namespace QUON.Common;

public partial class SimpleEntity
{
    private const int FallbackFadeMs = 150;

    private string? fallbackAnimation;
    private bool isUpdateRegistered;

    public virtual CharacterAnimator GetAnimator() => animator;

    /// <summary>False for an empty name or without an animated model; an unknown name changes nothing and returns true.</summary>
    public bool PlayAnimation(string? animName, float speed = 1, bool crossFade = false, int crossFadeTimeMs = 0, bool reStart = false) =>
        animator.PlayAnim(animName, crossFade, speed, crossFadeTimeMs, reStart, playLastFrame: false);

    public bool PlayLastFrame(string? animName) =>
        animator.PlayAnim(animName, crossFade: false, speed: 1, crossFadeTime: 0, reStart: true, playLastFrame: true);

    /// <summary>Sets the animation that starts by itself whenever no other is playing.</summary>
    public void SetSafeAnimName(string? animName)
    {
        fallbackAnimation = animName;
        if (!isUpdateRegistered)
            UpdateHelper.instance.RegisterUpdateAction(PlayFallbackWhenIdle);
        isUpdateRegistered = true;
    }

    public void PlaySafeAnimation() => PlayAnimation(fallbackAnimation, speed: 1, crossFade: true, FallbackFadeMs, reStart: false);

    public void SetAnimSpeed(float speed) => animator.SetAnimSpeed(speed);

    /// <summary>Whether the animation is the current one and still in its first round.</summary>
    public bool IsPlaying(string? animName) => !string.IsNullOrEmpty(animName) && IsPlaying(NameHash.Of(animName));

    /// <inheritdoc cref="IsPlaying(string)"/>
    public bool IsPlaying(int animId) => animator.IsPlaying(animId, loopTimes: 1);

    private void PlayFallbackWhenIdle()
    {
        if (!string.IsNullOrEmpty(fallbackAnimation) && IsReady() && !animator.IsHasAnimPlaying())
            PlayAnimation(fallbackAnimation, speed: 1, crossFade: true, FallbackFadeMs, reStart: true);
    }

    private void StopFallbackAnimation()
    {
        if (isUpdateRegistered)
            UpdateHelper.instance.UnRegisterUpdateAction(PlayFallbackWhenIdle);
        isUpdateRegistered = false;
        fallbackAnimation = null;
    }
}
