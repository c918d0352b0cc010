using KXSDK.Common;

namespace KXSDK;

/// <summary>The player's friends.</summary>
public class KXFriendsResult : KXResult
{
    public List<KXFriend>? Friends { get; set; }
}
