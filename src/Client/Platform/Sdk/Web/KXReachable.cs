namespace KXSDK.Common;

/// <summary>How the device reaches the internet.</summary>
public enum KXReachable
{
    None = 0,
    Wifi = 1,
    WWAN = 2,
}
