/// <summary>What a function button of the mail test screens does.</summary>
public enum EnumFunctionType
{
    EFT_StartMail,
    EFT_FinishMail,
    EFT_SendStatisticsMail,
    EFT_GetLockedMail,
    EFT_GetMailList,
    EFT_LockMail,
    EFT_UnlockMail,
    EFT_markAsRead,
    EFT_DeleteMail,
    EFT_SendMail,
    EFT_GetUnRewardMail,
}
