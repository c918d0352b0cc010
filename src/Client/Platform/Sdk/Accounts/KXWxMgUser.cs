/*
 * Plain data that IExtendPlatform.GetWxMgUser hands to its callback; text members stay null and
 * Gender stays 0 until they are set.
 */
using KXSDK.Common;

namespace KXSDK.Account;

/// <summary>The profile of a mini-game's user.</summary>
public class KXWxMgUser : KVObject
{
    public string? AvatarUrl { get; set; }
    public string? City { get; set; }
    public string? Country { get; set; }
    public double Gender { get; set; }
    public string? Language { get; set; }
    public string? NickName { get; set; }
    public string? Province { get; set; }
}
