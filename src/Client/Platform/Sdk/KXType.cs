/*
 * Collects the ids as plain int constants, so they can be passed where a number is expected. Some
 * values are repeated in enums: 20, 26, 220 and 221 in CommunityType, 240 and 241 in
 * ServiceChannel. Nothing ties the two sides together at compile time, so change them in step.
 */
namespace KXSDK;

/// <summary>The numeric ids of all login methods, analytics services and other channels.</summary>
public static class KXType
{
    public const int TYPE_AUTO = 0;
    public const int TYPE_GUEST = 1;
    public const int TYPE_LAST_ACCOUNT = 2;
    public const int TYPE_CHANNEL = 3;
    public const int TYPE_UI = 5;
    public const int TYPE_CHANNEL_QUON = 10;
    public const int TYPE_PHONE = 11;
    public const int TYPE_EMAIL = 12;
    public const int TYPE_FACEBOOK = 20;
    public const int TYPE_GOOGLE = 21;
    public const int TYPE_PLAY_GAMES = 22;
    public const int TYPE_APPLE = 23;
    public const int TYPE_GAME_CENTER = 24;
    public const int TYPE_VK = 25;
    public const int TYPE_TWITTER = 26;
    public const int TYPE_APPSFLYER = 200;
    public const int TYPE_ADJUST = 201;
    public const int TYPE_FIREBASE = 202;
    public const int TYPE_BI = 203;
    public const int TYPE_GRAVITY_ENGINE = 204;
    public const int TYPE_INSTAGRAM = 220;
    public const int TYPE_YOUTUBE = 221;
    public const int TYPE_LINE = 222;
    public const int TYPE_WXMINIGAME = 223;
    /// <summary>
    /// Must stay equal to ServiceChannel.AIHelp, as TYPE_ZHICHI must to ServiceChannel.ZhiChi.
    /// </summary>
    public const int TYPE_AIHELP = 240;
    public const int TYPE_ZHICHI = 241;
    public const int TYPE_WX = 300;
}
