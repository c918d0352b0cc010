namespace KXSDK;

/// <summary>The version of the SDK's managed side.</summary>
public static class KXVersion
{
    public const string KXSDK = "1.7.8-fix3";
}
