using System.Text.RegularExpressions;

namespace GAS.General.Validation;

/// <summary>Says whether a text that somebody typed will do.</summary>
public delegate ValidationResult ValidationDelegate(string input);

/// <summary>Whether a text will do, and if not, why.</summary>
public readonly struct ValidationResult
{
    private ValidationResult(bool isValid, string? message)
    {
        IsValid = isValid;
        Message = message;
    }

    public static ValidationResult Valid { get; } = new(true, null);

    public bool IsValid { get; }

    public string? Message { get; }

    public static ValidationResult Invalid(string message) => new(false, message);
}

/// <summary>Checks of names that become names in generated code.</summary>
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
