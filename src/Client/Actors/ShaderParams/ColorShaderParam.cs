using Engine.Tweening;

namespace QUON.Common;

public sealed class ColorShaderParam : ShaderParam<Color>
{
    public override void InitColor(int nameId, Color toVal, Color poolVal) => Init(nameId, toVal, poolVal);

    public override Tween? PlayColor(float costTime, Color startVal) => Play(costTime, startVal);

    public override Color GetCurVColor() => Value;

    private protected override Tween StartTween(Color from, Color to, float seconds, Action<Color> set) => Tween.Value(from, to, seconds, set);

    private protected override void Write(CharacterInstance target, Color value, bool oldRes) => target.SetMaterialColor(nameId, value, oldRes);
}
