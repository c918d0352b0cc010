using Engine.Tweening;

namespace QUON.Common;

/// <summary>The behaviour that float, int and colour parameters share.</summary>
public abstract class ShaderParam<T> : ShaderParam where T : struct
{
    private T toValue;
    private T poolValue;
    private T currentValue;

    private protected ShaderParam() { }

    private protected T Value => playFlag ? currentValue : poolValue;

    public override void ToPool()
    {
        if (!playFlag)
            return;
        SetValue(poolValue);
        base.ToPool();
    }

    public override void RevertOldAssemble()
    {
        if (character != null && playFlag)
            Write(character, poolValue, oldRes: true);
    }

    public override void SetCurValue() => SetValue(currentValue);

    private protected void Init(int id, T to, T pool)
    {
        nameId = id;
        toValue = to;
        poolValue = pool;
    }

    private protected Tween? Play(float seconds, T from)
    {
        KillTweener();
        if (seconds > 0)
        {
            // The first step comes later in the frame; a model swap before it must not apply the previous owner's value.
            currentValue = from;
            Tweener = StartTween(from, toValue, seconds, SetValue);
            if (autoRevert)
                Tweener.OnEnd(ToPool);
        }
        else
        {
            SetValue(toValue);
        }

        playFlag = true;
        return Tweener;
    }

    private protected abstract Tween StartTween(T from, T to, float seconds, Action<T> set);

    private protected abstract void Write(CharacterInstance target, T value, bool oldRes);

    private void SetValue(T value)
    {
        currentValue = value;
        if (character != null)
            Write(character, value, oldRes: false);
    }
}
