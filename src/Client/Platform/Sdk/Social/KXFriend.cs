using KXSDK.Common;

namespace KXSDK;

/// <summary>A friend from a social network.</summary>
public class KXFriend : KVObject
{
    public string? OpenId { get; set; }
    public string? Nickname { get; set; }
    public string? AvatarUrl { get; set; }
}
