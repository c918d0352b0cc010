namespace Plugins.ORVKStageMailSDK;

/// <summary>Table and column names of the mail database, and the SQL fragments built from them.</summary>
internal static class MailDBDefinition
{
    public const string MAIL_TABLE = "Mail";
    public const string MAIL_CONTENT_TABLE = "MailContent";

    public const string _ID = "_id";
    public const string MAIL_COLUMN_MAIL_ID = "MailId";
    public const string MAIL_COLUMN_FROM_ROLE_ID = "FromRoleId";
    public const string MAIL_COLUMN_TO_ROLE_ID = "ToRoleId";
    public const string MAIL_COLUMN_TO_ROLE_ID_LIST = "ToRoleIdList";
    public const string MAIL_COLUMN_TITLE = "Title";
    public const string MAIL_COLUMN_CONTENT = "Content";
    public const string MAIL_COLUMN_CONTENT_ID = "ContentId";
    public const string MAIL_COLUMN_UPDATE_TIME = "UpdateTime";
    public const string MAIL_COLUMN_FLAGS = "Flags";
    public const string MAIL_COLUMN_USERDATA = "Userdata";
    public const string MAIL_COLUMN_REWARDS = "Rewards";
    public const string MAIL_COLUMN_REWARD_STATUS = "RewardStatus";
    public const string MAIL_COLUMN_CREATE_TIME = "CreateTime";
    public const string MAIL_COLUMN_READ_STATUS = "ReadStatus";
    public const string MAIL_COLUMN_IS_LOCK = "IsLock";
    public const string MAIL_COLUMN_IS_DEL = "IsDel";
    public const string MAIL_COLUMN_VERSION = "Version";
    public const string MAIL_COLUMN_MAIL_TYPE = "MailType";
    public const string MAIL_COLUMN_ORDER = "topOrder";
    public const string MAIL_COLUMN_STATISTICS_DATA = "statisticsData";
    public const string MAIL_COLUMN_SF = "Sf";
    public const string MAIL_COLUMN_LIFE_TIME = "lifetime";
    public const string MAIL_COLUMN_SUB_TITLE = "subTitle";
    public const string MAIL_COLUMN_ALLIANCE_ID = "AllianceId";
    /// <summary>Reserved; no table has this column.</summary>
    public const string MAIL_COLUMN_TABLE_VER = "TableVer";

    public const int READ_STATUS_UNREAD = 0;
    public const int READ_STATUS_READ = 1;
    public const int REWARD_STATUS_NOT_RECEIVED = 0;
    public const int REWARD_STATUS_RECEIVING = 1;
    public const int REWARD_STATUS_RECEIVED = 2;
    public const int MAIL_UNLOCKED = 0;
    public const int MAIL_LOCKED = 1;

    public const string CREATE_TABLE_MAIL = $"CREATE TABLE IF NOT EXISTS {MAIL_TABLE}("
        + $"{_ID} INTEGER PRIMARY KEY AUTOINCREMENT,"
        + $"{MAIL_COLUMN_MAIL_ID} TEXT NOT NULL DEFAULT '',"
        + $"{MAIL_COLUMN_FROM_ROLE_ID} INTEGER DEFAULT 0,"
        + $"{MAIL_COLUMN_TO_ROLE_ID} INTEGER DEFAULT 0,"
        + $"{MAIL_COLUMN_TO_ROLE_ID_LIST} TEXT NOT NULL DEFAULT '[]',"
        + $"{MAIL_COLUMN_TITLE} TEXT NOT NULL DEFAULT '',"
        + $"{MAIL_COLUMN_CONTENT} TEXT NOT NULL DEFAULT '',"
        + $"{MAIL_COLUMN_CONTENT_ID} TEXT NOT NULL DEFAULT '',"
        + $"{MAIL_COLUMN_UPDATE_TIME} INTEGER DEFAULT 0,"
        + $"{MAIL_COLUMN_FLAGS} TEXT NOT NULL DEFAULT '',"
        + $"{MAIL_COLUMN_USERDATA} TEXT NOT NULL DEFAULT '',"
        + $"{MAIL_COLUMN_REWARDS} TEXT NOT NULL DEFAULT '',"
        + $"{MAIL_COLUMN_REWARD_STATUS} INT4,"
        + $"{MAIL_COLUMN_CREATE_TIME} INTEGER DEFAULT 0,"
        + $"{MAIL_COLUMN_READ_STATUS} INT4 DEFAULT 0,"
        + $"{MAIL_COLUMN_IS_LOCK} INT4 DEFAULT 0,"
        + $"{MAIL_COLUMN_IS_DEL} INT4 DEFAULT 0,"
        + $"{MAIL_COLUMN_VERSION} TEXT NOT NULL DEFAULT '',"
        + $"{MAIL_COLUMN_MAIL_TYPE} INT4 DEFAULT 0,"
        + $"{MAIL_COLUMN_ORDER} TINYINT DEFAULT 0,"
        + $"{MAIL_COLUMN_STATISTICS_DATA} TEXT NOT NULL DEFAULT '',"
        + $"{MAIL_COLUMN_SF} TINYINT DEFAULT 0,"
        + $"{MAIL_COLUMN_LIFE_TIME} BIGINT DEFAULT 0,"
        + $"{MAIL_COLUMN_SUB_TITLE} TEXT NOT NULL DEFAULT '',"
        + $"{MAIL_COLUMN_ALLIANCE_ID} TEXT NOT NULL DEFAULT '')";

    public const string CREATE_TABLE_MAIL_CONTENT = $"CREATE TABLE IF NOT EXISTS {MAIL_CONTENT_TABLE}("
        + $"{_ID} INTEGER PRIMARY KEY AUTOINCREMENT,"
        + $"{MAIL_COLUMN_MAIL_ID} TEXT NOT NULL DEFAULT '',"
        + $"{MAIL_COLUMN_CONTENT} TEXT NOT NULL DEFAULT '')";

    public const string CREATE_TABLE_MAIL_INDEX_MAIL_ID = $"{CreateIndex} MailIdIndex ON {MAIL_TABLE}({MAIL_COLUMN_MAIL_ID})";
    public const string CREATE_TABLE_MAIL_INDEX_MAIL_TYPE = $"{CreateIndex} MailTypeIndex ON {MAIL_TABLE}({MAIL_COLUMN_MAIL_TYPE})";
    public const string CREATE_TABLE_MAIL_INDEX_MAIL_CREATETIME = $"{CreateIndex} MailCreateTimeIndex ON {MAIL_TABLE}({MAIL_COLUMN_CREATE_TIME})";
    public const string CREATE_TABLE_MAIL_INDEX_MAIL_UPDATETIME = $"{CreateIndex} MailUpdateTimeIndex ON {MAIL_TABLE}({MAIL_COLUMN_UPDATE_TIME})";
    public const string CREATE_TABLE_MAILCONTENT_INDEX_MAIL_ID = $"{CreateIndex} ContentMailIdIndex ON {MAIL_CONTENT_TABLE}({MAIL_COLUMN_MAIL_ID})";

    public const string MAIL_CONTENT_INSERT_STR = $"{MAIL_COLUMN_MAIL_ID},{MAIL_COLUMN_CONTENT}";
    public const string MAIL_CONTENT_INSERT_PARM_STR = $"@{MAIL_COLUMN_MAIL_ID},@{MAIL_COLUMN_CONTENT}";
    public const string MAIL_CONTENT_UPDATE_STR = $"{MAIL_COLUMN_CONTENT}=@{MAIL_COLUMN_CONTENT}";

    private const string CreateIndex = "CREATE INDEX IF NOT EXISTS";

    // Must stay above the three lists that are initialised from it.
    private static readonly string[] writtenColumns =
    [
        MAIL_COLUMN_MAIL_ID, MAIL_COLUMN_FROM_ROLE_ID, MAIL_COLUMN_TO_ROLE_ID, MAIL_COLUMN_TITLE, MAIL_COLUMN_CONTENT_ID, MAIL_COLUMN_UPDATE_TIME,
        MAIL_COLUMN_FLAGS, MAIL_COLUMN_REWARDS, MAIL_COLUMN_READ_STATUS, MAIL_COLUMN_CREATE_TIME, MAIL_COLUMN_IS_DEL, MAIL_COLUMN_MAIL_TYPE,
        MAIL_COLUMN_REWARD_STATUS, MAIL_COLUMN_USERDATA, MAIL_COLUMN_VERSION, MAIL_COLUMN_SF, MAIL_COLUMN_IS_LOCK, MAIL_COLUMN_ORDER,
        MAIL_COLUMN_STATISTICS_DATA, MAIL_COLUMN_TO_ROLE_ID_LIST, MAIL_COLUMN_ALLIANCE_ID, MAIL_COLUMN_LIFE_TIME, MAIL_COLUMN_SUB_TITLE,
    ];

    public static readonly string MAIL_INSERT_STR_EXCLUDE_CONTENT = string.Join(',', writtenColumns);
    public static readonly string MAIL_INSERT_PARM_STR_EXCLUDE_CONTENT = string.Join(',', writtenColumns.Select(column => "@" + column));
    public static readonly string MAIL_UPDATE_STR_EXCLUDE_CONTENT = string.Join(',', writtenColumns.Select(column => $"{column}=@{column}"));
}
