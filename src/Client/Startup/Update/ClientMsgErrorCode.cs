/// <summary>The error codes for failures to load or download version files. The game has a text for each.</summary>
public static class ClientMsgErrorCode
{
    public const int ERR_VERSION_LOAD_SRVFILELIST = -22508;
    public const int ERR_VERSION_DOWNLOAD_SRVFILELIST = -22509;
    public const int ERR_VERSION_DOWNLOAD_FILE_FILED = -22512;
    public const int ERR_VERSION_DOWNLOAD_NETWORK = -22513;
    public const int ERR_VERSION_DOWNLOAD_SRVFILELIST_TIMEOUT = -22514;
}
