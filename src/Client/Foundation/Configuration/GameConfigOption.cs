/// <summary>Where configuration lies in the packages.</summary>
public class GameConfigOption
{
    public const string PathPre = "data_dat/";
    public const string CustomResPre = "custom_res/";
}
