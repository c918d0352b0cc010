using Engine.Scene;

/// <summary>Activates the target when the tweened value is 1 and deactivates it at 0.</summary>
public sealed class TweenActive : ValueTweener<float>
{
    public SceneObject? target;

    public TweenActive() => from = to = 1;

    public override float value
    {
        get => Clamped(from, to, tweenFactor);
        set
        {
            if (value is 0 or 1)
                ObjectCommon.SetActive(target, value == 1);
        }
    }

    protected override void OnUpdate(float factor, bool isFinished) => value = Clamped(from, to, factor);
}
