namespace QUON.GameUtil.ErrCode;

/// <summary>The result codes of the game utilities. Some are never returned here and exist only for game code.</summary>
public static class CErrCode
{
    public const int ERR_CommonSuccess = 0;

    public const int ERR_BASE_BIT_PARAMETER_ERROR = -15001;
    public const int ERR_BASE_DES_PARAMETER_ERROR = -15002;
    public const int ERR_BASE_RSA_PARAMETER_ERROR = -15003;
    public const int ERR_BASE_DES_GENERATEKEY_ERROR = -15005;
    public const int ERR_BASE_RSA_GENERATEKEY_ERROR = -15006;

    public const int ERR_BASE_TYPECOVER_LENGTH_ERROR = -15008;
    public const int ERR_BASE_TYPE_CHANGE_ERROR = -15009;
    public const int ERR_BASE_TYPE_CHANGE_PARAMETER_ERROR = -15010;
    public const int ERR_BASE_TYPE_CHANGE_EXCEPTION_ERROR = -15011;

    public const int ERR_BASE_STRING_INPUT_ERROR = -15012;
    public const int ERR_BASE_STRING_OLDVALUE_ERROR = -15013;
    public const int ERR_BASE_STRING_OLDVALUE_LENGTH_ERROR = -15014;
    public const int ERR_BASE_STRING_NOTMATCH_ERROR = -15015;
    public const int ERR_BASE_STRING_PARAMETER_ERROR = -15016;
    public const int ERR_BASE_STRING_STYLE_ERROR = -15017;
    public const int ERR_BASE_STRING_PARAMETER_LENGTH_ERROR = -15018;

    public const int ERR_BASE_TIMEDATE_PARAMETER_ERROR = -15019;
    public const int ERR_BASE_TIMEDATE_DATEDIFF_EXCEPTION = -15020;
    public const int ERR_BASE_TIMEDATE_EXCEPTION = -15021;

    public const int ERR_BASE_MD5_DIRECTORY_PARAMETER_ERROR = -15022;

    public const int ERR_ASSET_ERROR = -22900;
    public const int ERR_ASSET_FILE_NOT_FOUND = -22901;
    public const int ERR_ASSET_FILE_RW_ERROR = -22902;
    public const int ERR_ASSET_PATH_RW_ERROR = -22908;
    public const int ERR_ASSET_FILE_ARGUMENT_ERROR = -22912;
    public const int ERR_ASSET_FILE_COPY_ERROR = -22913;
    public const int ERR_ASSET_FILE_DELETE_ERROR = -22914;
    public const int ERR_BASE_FILE_NO_EXIST_ERROR = -22915;
    public const int ERR_BASE_FILE_LOADMAP_EXCEPTION_ERROR = -22916;
    public const int ERR_ASSET_FILE_ENCODING_ERROR = -22917;
    public const int ERR_ASSET_FOLDER_NOTEXIST = -22918;
    public const int ERR_ASSET_FOLDER_EXIST = -22919;
    public const int ERR_ASSET_FOLDER_NOTEMPTY = -22920;
}
