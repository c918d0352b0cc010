namespace Open.Tools;

/// <summary>How the device is connected. The native side may tell other numbers too.</summary>
public enum KXNetWorkType
{
    Unknown = -2,
    None = -1,
    Mobile = 1,
    WiFi = 2,
}
