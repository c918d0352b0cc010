namespace KXSDK.Common;

/// <summary>What became of a request that brings data.</summary>
public class KXResult<T> : KXResult
{
    public T? Data { get; set; }

    /// <summary>Only with data.</summary>
    public new bool IsSuccess => base.IsSuccess && Data != null;
}
