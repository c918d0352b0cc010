namespace KXSDK;

/// <summary>How the player verifies their identity.</summary>
public enum VerifyType
{
    Phone = 11,
    Email = 12,
}
