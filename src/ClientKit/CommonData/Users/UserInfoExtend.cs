using Engine.Application;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>Between a user's record and its row.</summary>
public static class UserInfoExtend
{
    private const string TAG = nameof(UserInfoExtend);

    /// <summary>Before a record is written.</summary>
    public static void Handle2Db(UserInfo? userInfo)
    {
        if (userInfo != null)
            userInfo.extra ??= "";
    }

    /// <summary>After a record was read: its extension as an object.</summary>
    public static void HandleFromDb(UserInfo userInfo)
    {
        if (string.IsNullOrEmpty(userInfo.extra) || userInfo.extraObj != null)
            return;
        try
        {
            userInfo.extraObj = Json.Read<ExtraObj>(userInfo.extra, JsonStyle.Members);
        }
        catch (Exception)
        {
            CommonDataSDKLog.Error(TAG, "extra to extraObj err: extra = " + Secrets.Mask(userInfo.extra));
        }
    }
}
