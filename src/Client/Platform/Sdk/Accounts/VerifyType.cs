namespace KXSDK;

/// <summary>By what the player proves who he is.</summary>
public enum VerifyType
{
    Phone = 11,
    Email = 12,
}
