namespace KXSDK.Common;

/// <summary>The result of an SDK request.</summary>
public class KXResult : KVObject
{
    /// <summary>0 on success, otherwise an error code from <see cref="KXCode"/>.</summary>
    public int Code { get; set; }

    public string? Message { get; set; }

    public bool IsSuccess => Code == KXCode.Success;

    // Prints only the code and the message: this string gets logged, and derived results contain tokens.
    public override string ToString() => $"KXResult{{code={Code}, message={Message}}}";
}
