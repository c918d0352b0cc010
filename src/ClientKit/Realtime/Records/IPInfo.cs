namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Where an address is.</summary>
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

/// <summary>A country.</summary>
[Serializable]
public class Country
{
    public string? isoCode;
    public string? name;
}

/// <summary>A city.</summary>
[Serializable]
public class City
{
    public int geoNameId;
    public string? name;
}
