namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The geolocation of an IP address.</summary>
[Serializable]
public class IPInfo
{
    public string? ip;
    public Country? country;
    public City? city;
    public float latitude;
    public float longitude;
    public string? timeZone;
}

[Serializable]
public class Country
{
    public string? isoCode;
    public string? name;
}

[Serializable]
public class City
{
    public int geoNameId;
    public string? name;
}
