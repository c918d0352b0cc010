using System.Text.RegularExpressions;

namespace GAS.General.Validation;

/// <summary>Validates names that become identifiers in generated code.</summary>
public static class Validations
{
    public const string VariableNamePattern = "^@?[a-zA-Z_][a-zA-Z0-9_]*$";

    public static readonly Regex VariableNameRegex = new(VariableNamePattern, RegexOptions.Compiled);

    public static ValidationResult ValidateVariableName(string? name)
    {
        if (string.IsNullOrEmpty(name))
            return ValidationResult.Invalid("The name is empty!");
        return VariableNameRegex.IsMatch(name) ? ValidationResult.Valid : ValidationResult.Invalid($"The name(\"{name}\") is invalid!");
    }

    public static bool IsValidVariableName(string? name) => ValidateVariableName(name).IsValid;
}
