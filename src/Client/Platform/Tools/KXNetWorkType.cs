namespace Open.Tools;

/// <summary>The type of network connection. The native side may also report values that aren't listed here.</summary>
public enum KXNetWorkType
{
    Unknown = -2,
    None = -1,
    Mobile = 1,
    WiFi = 2,
}
