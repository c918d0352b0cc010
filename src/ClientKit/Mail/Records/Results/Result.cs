namespace Plugins.ORVKStageMailSDK;

/// <summary>A code (1 for success), a message and data.</summary>
public class Result<T>
{
    public int code;
    public string? message;
    public T? data;

    public bool isSuccess() => code == 1;

    public bool isFailed() => code != 1;

    public T? getData() => data;
}
