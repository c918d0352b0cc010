namespace KXSDK.Common;

/// <summary>What became of a request to the SDK.</summary>
public class KXResult : KVObject
{
    /// <summary>0 for success, else one of <see cref="KXCode"/>.</summary>
    public int Code { get; set; }

    public string? Message { get; set; }

    public bool IsSuccess => Code == KXCode.Success;

    // Only these two: derived results hold users with their tokens, and this text is logged.
    public override string ToString() => $"KXResult{{code={Code}, message={Message}}}";
}
