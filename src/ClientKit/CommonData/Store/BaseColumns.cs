namespace Plugins.ORVKCommonDataSDK;

public class BaseColumns
{
    /// <summary>Part of the database's file name: another version opens another file.</summary>
    public static int CURRENT_DATABASE_VERSION = 3;
}
