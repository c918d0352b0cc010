namespace GAS.General.Validation;

/// <summary>Validates text that a user entered.</summary>
public delegate ValidationResult ValidationDelegate(string input);

/// <summary>The outcome of a validation, with an error message if it failed.</summary>
public readonly struct ValidationResult
{
    private ValidationResult(bool isValid, string? message)
    {
        IsValid = isValid;
        Message = message;
    }

    public static ValidationResult Valid { get; } = new(isValid: true, message: null);

    public bool IsValid { get; }

    public string? Message { get; }

    public static ValidationResult Invalid(string message) => new(isValid: false, message);
}
