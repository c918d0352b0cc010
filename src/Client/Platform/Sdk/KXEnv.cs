namespace KXSDK;

/// <summary>Which services the SDK talks to.</summary>
public enum KXEnv
{
    PRODUCTION = 0,
    SANDBOX = 1,
    DEVELOP = 2,
}
