namespace KXSDK.Account;

/// <summary>What an account answer is about.</summary>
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
