namespace GAS.Runtime;

/// <summary>What a modifier does to an attribute.</summary>
public enum GEOperation
{
    Add = 0,
    Multiply = 1,
    Override = 2,
    Minus = 3,
    Divide = 4,
}

internal static class GEOperationExtensions
{
    public static float Apply(this GEOperation operation, float value, float magnitude) => operation switch
    {
        GEOperation.Add => value + magnitude,
        GEOperation.Multiply => value * magnitude,
        GEOperation.Override => magnitude,
        GEOperation.Minus => value - magnitude,
        GEOperation.Divide => value / magnitude,
        _ => throw new ArgumentOutOfRangeException(nameof(operation), operation, null),
    };
}
