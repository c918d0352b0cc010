namespace KXSDK.Common;

/// <summary>The result of an SDK request that returns data.</summary>
public class KXResult<T> : KXResult
{
    public T? Data { get; set; }

    /// <summary>True only if the code is 0 and <see cref="Data"/> isn't null.</summary>
    public new bool IsSuccess => base.IsSuccess && Data != null;
}
