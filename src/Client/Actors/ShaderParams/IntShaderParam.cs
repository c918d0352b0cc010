using Engine.Tweening;

namespace QUON.Common;

public sealed class IntShaderParam : ShaderParam<int>
{
    public override void InitInt(int nameId, int toVal, int poolVal) => Init(nameId, toVal, poolVal);

    public override Tween? PlayInt(float costTime, int startVal) => Play(costTime, startVal);

    public override int GetCurVInt() => Value;

    private protected override Tween StartTween(int from, int to, float seconds, Action<int> set) => Tween.Value(from, to, seconds, set);

    private protected override void Write(CharacterInstance target, int value, bool oldRes) => target.SetMaterialInt(nameId, value, oldRes);
}
