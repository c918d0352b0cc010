using Engine.Scene;

/// <summary>Tweens an object's local scale.</summary>
public sealed class TweenScale : ValueTweener<Vector3>
{
    public Transform? target;

    public TweenScale() => from = to = Vector3.One;

    public override Vector3 value
    {
        get => Target?.LocalScale ?? default;
        set => Target?.LocalScale = value;
    }

    private Transform? Target => (target ??= Transform).OrNull();

    public static TweenScale? Begin(SceneObject? go, float duration, Vector3 scale) => Run<TweenScale>(go, duration, scale);

    protected override void OnUpdate(float factor, bool isFinished) => value = from * (1 - factor) + to * factor;
}
