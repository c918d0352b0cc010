namespace KXSDK.Account;

/// <summary>The account operation that a result belongs to.</summary>
public enum AccountHandlerType
{
    Login = 0,
    Reset = 1,
    Switch = 2,
    Bind = 3,
    Logout = 4,
    Unbind = 5,
    DeleteAccount = 6,
    RevokeDeletion = 7,
}
