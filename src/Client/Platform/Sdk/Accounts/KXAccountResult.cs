using KXSDK.Common;

namespace KXSDK.Account;

/// <summary>The result of an account operation.</summary>
public class KXAccountResult : KXResult
{
    public KXUser? User { get; set; }
}
