namespace Plugins.ORVKCommonDataSDK;

public class BaseColumns
{
    /// <summary>Part of the database's file name, so a new version starts with an empty database.</summary>
    public static int CURRENT_DATABASE_VERSION = 3;
}
