using KXSDK.Common;

namespace KXSDK;

/// <summary>The result of a friend list request.</summary>
public class KXFriendsResult : KXResult
{
    public List<KXFriend>? Friends { get; set; }
}
