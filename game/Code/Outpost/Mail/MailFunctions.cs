using Package.Runtime.DebugDemo;

namespace Outpost;

/// <summary>The English captions and the colours of the mail screens' function buttons.</summary>
internal static class MailFunctions
{
    /// <summary>In button order.</summary>
    public static readonly OrderedDictionary<EnumFunctionType, (string Caption, Color Color)> All = new()
    {
        [EnumFunctionType.EFT_StartMail] = ("Start", Look.Green),
        [EnumFunctionType.EFT_FinishMail] = ("Finish", Look.Red),
        [EnumFunctionType.EFT_SendMail] = ("Send a mail", Look.Gold),
        [EnumFunctionType.EFT_SendStatisticsMail] = ("Send a poll", Look.Gold),
        [EnumFunctionType.EFT_GetMailList] = ("Query mails", Look.Blue),
        [EnumFunctionType.EFT_GetLockedMail] = ("Query locked", Look.Blue),
        [EnumFunctionType.EFT_GetUnRewardMail] = ("Unclaimed", Look.Blue),
        [EnumFunctionType.EFT_markAsRead] = ("Read by id", Look.Gold),
        [EnumFunctionType.EFT_LockMail] = ("Lock by id", Look.Gold),
        [EnumFunctionType.EFT_UnlockMail] = ("Unlock by id", Look.Gold),
        [EnumFunctionType.EFT_DeleteMail] = ("Delete by id", Look.Red),
    };

    public static Button AddButton(Stack row, EnumFunctionType function, string remark = "")
    {
        (string caption, Color color) = All[function];
        return MailFunctionScreen.mFTToText.ContainsKey(function) ? row.TranslatedButton(caption + remark, color) : row.SmallButton(caption, color);
    }
}
