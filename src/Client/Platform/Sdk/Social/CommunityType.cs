namespace KXSDK;

/// <summary>Where the game's players meet.</summary>
public enum CommunityType
{
    Facebook = 20,
    Twitter = 26,
    Instagram = 220,
    YouTube = 221,
}
