using Engine.Scene;
using Engine.Ui;

/// <summary>Changes the opacity of a group of graphics.</summary>
public sealed class TweenAlphaCanvasGroup : ValueTweener<float>
{
    /// <summary>The group; the object's own until set.</summary>
    public GroupAlpha? target;
    /// <summary>Whether the group's object is inactive while nothing of it can be seen.</summary>
    public bool concealSelf;

    public TweenAlphaCanvasGroup() => from = to = 1;

    public override float value
    {
        get => Clamped(from, to, tweenFactor);
        set
        {
            if (target == null)
                target = SceneObject.Get<GroupAlpha>();
            if (target == null)
                return;
            target.Alpha = value;
            if (concealSelf)
                ObjectCommon.SetActive(target.SceneObject, value > 0);
        }
    }

    public static TweenAlphaCanvasGroup? Begin(SceneObject? go, float duration, float alpha) => Run<TweenAlphaCanvasGroup>(go, duration, alpha);

    protected override void OnUpdate(float factor, bool isFinished) => value = Clamped(from, to, factor);
}
