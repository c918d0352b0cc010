namespace KXSDK;

/// <summary>The social network of a community page.</summary>
public enum CommunityType
{
    Facebook = 20,
    Twitter = 26,
    Instagram = 220,
    YouTube = 221,
}
