namespace KXSDK;

/// <summary>Regions that have their own service hosts.</summary>
public static class KXRegion
{
    public const string CN = "CN";
}
