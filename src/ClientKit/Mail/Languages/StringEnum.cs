using System.Reflection;

namespace Plugins.ORVKStageMailSDK;

public static class StringEnum
{
    /// <summary>The text of a member's <see cref="ValueAttribute"/>, or "en" without one. Throws for a value that is not a member.</summary>
    public static string GetValue(Enum enumValue)
    {
        Type type = enumValue.GetType();
        FieldInfo member = type.GetField(enumValue.ToString())
            ?? throw new ArgumentException($"{enumValue} is not a member of {type.Name}.", nameof(enumValue));
        return member.GetCustomAttribute<ValueAttribute>()?.value ?? "en";
    }
}
