namespace Plugins.ORVKPictureSDK;

/// <summary>The result of a file operation. The code is 1 for success, -1 for a failure on the client, otherwise the service's own.</summary>
public class OvFileResult<T>
{
    public int code;
    public string? message;
    public T? data;

    public OvFileResult()
    {
    }

    public OvFileResult(int code, string? message, T? data)
    {
        this.code = code;
        this.message = message;
        this.data = data;
    }

    public bool IsSuccess => code == 1;

    public override string ToString() => $"code: {code}, message: {message}, data: {data}";
}
