using Engine.Tweening;

namespace QUON.Common;

public sealed class FloatShaderParam : ShaderParam<float>
{
    public override void InitFloat(int nameId, float toVal, float poolVal) => Init(nameId, toVal, poolVal);

    public override Tween? PlayFloat(float costTime, float startVal) => Play(costTime, startVal);

    public override float GetCurVFloat() => Value;

    private protected override Tween StartTween(float from, float to, float seconds, Action<float> set) => Tween.Value(from, to, seconds, set);

    private protected override void Write(CharacterInstance target, float value, bool oldRes) => target.SetMaterialFloat(nameId, value, oldRes);
}
