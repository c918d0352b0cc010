namespace KXSDK;

/// <summary>The types of third-party account that can be bound to the player's account.</summary>
public enum SocialType
{
    Channel = 3,
    Phone = 11,
    Email = 12,
    Facebook = 20,
    Google = 21,
    PlayGames = 22,
    Apple = 23,
    GameCenter = 24,
    VK = 25,
    Twitter = 26,
    WX = 300,
}
