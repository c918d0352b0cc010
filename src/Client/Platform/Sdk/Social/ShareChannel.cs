namespace KXSDK;

/// <summary>The destination of shared content.</summary>
public enum ShareChannel
{
    System = 0,
    Facebook = 20,
    Twitter = 26,
    Instagram = 220,
    Line = 222,
    WeXinMiniGame = 223,
}
