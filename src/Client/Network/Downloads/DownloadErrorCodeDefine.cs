namespace QUON.Downloader;

/// <summary>The result codes of a download.</summary>
public static class DownloadErrorCodeDefine
{
    public const int NONE = -1;
    public const int SUCCESS = 0;
    public const int NOT_FOUND = -22512;
    public const int NETWORK_ERROR = -22513;
    public const int HTTP_STATUS_ERROR = -30002;
    public const int NETWORK_ERROR_500 = -30003;
    public const int NETWORK_ERROR_401 = -30004;
    public const int NETWORK_ERROR_404 = -30005;
    public const int NETWORK_ERROR_EXCEPTION = -30006;
    public const int FILE_SIZE_NOT_MATCH = -30007;
    public const int CREATE_FILE_EXCEPTION = -30008;
    public const int NETWORK_GET_RESPONSE_STREAM_ERROR = -30009;
    public const int CANCEL = -30010;
    public const int UNKNOW_EXCEPTION = -30011;
    public const int UNKNOW_ERROR = -30012;
    public const int LOCAL_FILE_EXCEPTION = -30013;
    public const int FILE_HASH_NOT_MATCH = -30014;
    public const int NETWORK_ERROR_CONNECT_FAILURE = -30015;
}
