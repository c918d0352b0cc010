namespace KXSDK;

/// <summary>The backend environment that the SDK uses.</summary>
public enum KXEnv
{
    PRODUCTION = 0,
    SANDBOX = 1,
    DEVELOP = 2,
}
