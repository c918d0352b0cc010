namespace KXSDK.Account;

/// <summary>Whether an account stays.</summary>
public enum AccountStatus
{
    Normal = 1,
    Deleting = 2,
}
