namespace Plugins.ORVKStageMailSDK;

/// <summary>The asset service's reply to a log upload; code 1 means success.</summary>
public class UploadLogHttpRes
{
    public int code;
    public string? message;
    public UploadLogRequest? data;
}

public class UploadLogRequest
{
    public string? extra;
    public string? url;
}
