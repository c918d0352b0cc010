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
