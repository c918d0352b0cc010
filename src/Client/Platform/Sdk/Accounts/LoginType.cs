/*
 * Numbers the login methods; AndroidPlatform.Login casts the member to int, so the native side
 * sees these exact values.
 */
namespace KXSDK;

/// <summary>The login method.</summary>
public enum LoginType
{
    Auto = 0,
    Guest = 1,
    LastAccount = 2,
    Channel = 3,
    UI = 5,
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
