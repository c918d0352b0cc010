namespace Plugins.ORVKStageMailSDK;

/// <summary>The layouts of the mail database. Each version adds columns to the one before.</summary>
internal enum MailDBVersionEnum
{
    EnumDBVersion_0,
    EnumDBVersion_1,
    EnumDBVersion_2,
    EnumDBVersion_3,
    EnumDBVersion_4,
    EnumDBVersion_5,
    EnumDBVersion_Cur = EnumDBVersion_5,
}
