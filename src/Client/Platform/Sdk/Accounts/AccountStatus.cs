namespace KXSDK.Account;

/// <summary>Whether an account is active or pending deletion.</summary>
public enum AccountStatus
{
    Normal = 1,
    Deleting = 2,
}
