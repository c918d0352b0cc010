using Engine.Tweening;

namespace QUON.Common;

public enum EShaderParamType
{
    Float = 0,
    Int = 1,
    Color = 2,
}

/// <summary>
/// One tweened material property of a character, with a resting "pool" value to return to. The character owns it and recycles it when it is cleared.
/// Calls for another value type than <see cref="paramType"/> do nothing and return 0 or null.
/// </summary>
public abstract class ShaderParam
{
    public int nameId;
    public CharacterInstance? character;
    public EShaderParamType paramType;

    /// <summary>True while a value other than the pool value is applied.</summary>
    public bool playFlag;

    /// <summary>Set before playing to return to the pool value when the tween completes.</summary>
    public bool autoRevert;

    protected Tween? Tweener { get; set; }

    public virtual void InitFloat(int nameId, float toVal, float poolVal) { }

    public virtual void InitInt(int nameId, int toVal, int poolVal) { }

    public virtual void InitColor(int nameId, Color toVal, Color poolVal) { }

    /// <summary>
    /// Tweens from <paramref name="startVal"/> to the target in <paramref name="costTime"/> seconds, replacing a running tween.
    /// With a time of 0 or less the target is written at once and the result is null.
    /// </summary>
    public virtual Tween? PlayFloat(float costTime, float startVal) => null;

    /// <inheritdoc cref="PlayFloat"/>
    public virtual Tween? PlayInt(float costTime, int startVal) => null;

    /// <inheritdoc cref="PlayFloat"/>
    public virtual Tween? PlayColor(float costTime, Color startVal) => null;

    public virtual float GetCurVFloat() => 0;

    public virtual int GetCurVInt() => 0;

    public virtual Color GetCurVColor() => default;

    /// <summary>Stops playing and restores the pool value. An idle parameter writes nothing.</summary>
    public virtual void ToPool()
    {
        KillTweener();
        playFlag = false;
        autoRevert = false;
    }

    /// <summary>Writes the pool value to the character's previous model, which is about to be pooled.</summary>
    public virtual void RevertOldAssemble() { }

    /// <summary>Writes the current value again, after a model swap.</summary>
    public virtual void SetCurValue() { }

    /// <summary>Stops the running tween without completing it.</summary>
    public void KillTweener()
    {
        Tweener?.Kill();
        Tweener = null;
    }
}
