using KXSDK.Common;

namespace KXSDK;

/// <summary>A friend who plays too.</summary>
public class KXFriend : KVObject
{
    public string? OpenId { get; set; }
    public string? Nickname { get; set; }
    public string? AvatarUrl { get; set; }
}
