/// <summary>Path prefixes of the configuration files in a package.</summary>
public class GameConfigOption
{
    public const string PathPre = "data_dat/";
    public const string CustomResPre = "custom_res/";
}
