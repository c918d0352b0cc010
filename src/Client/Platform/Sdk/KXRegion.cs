namespace KXSDK;

/// <summary>Regions with services of their own.</summary>
public static class KXRegion
{
    public const string CN = "CN";
}
