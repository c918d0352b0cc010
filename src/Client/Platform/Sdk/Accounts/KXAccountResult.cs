using KXSDK.Common;

namespace KXSDK.Account;

/// <summary>What became of an account request.</summary>
public class KXAccountResult : KXResult
{
    public KXUser? User { get; set; }
}
