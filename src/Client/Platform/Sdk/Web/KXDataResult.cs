namespace KXSDK.Common;

/// <summary>The reply of an account or redeem service.</summary>
public class KXDataResult : KXResult
{
    public Dictionary<string, object?>? Data { get; set; }
}
