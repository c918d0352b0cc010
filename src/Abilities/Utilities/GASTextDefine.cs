namespace GAS.General;

/// <summary>Messages shown by authoring tools.</summary>
public static class GASTextDefine
{
    public const string ERROR_ABILITY = "Ability can't be NONE!!";
    public const string ERROR_NONE_CUE = "Cue CAN NOT be NONE!";
    public const string ERROR_DURATION = "Duration must be > 0.";
    public const string ERROR_PERIOD_GE_NONE = "Period GameplayEffect CAN NOT be NONE!";
    public const string ERROR_GRANTED_ABILITY_INVALID = "存在无效的Ability!";

    public const string SCALABLE_FLOAT_DESC = "计算公式：ModifierMagnitude * k + b";
    public const string SCALABLE_FLOAT_DETAIL =
        "ScalableFloatModCalculation：可缩放浮点数计算\n该类型是根据Magnitude计算Modifier模值的，计算公式为：ModifierMagnitude * k + b 实际上就是一个线性函数，k和b为可编辑参数，可以在编辑器中设置。";
}
