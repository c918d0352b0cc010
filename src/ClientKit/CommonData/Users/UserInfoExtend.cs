using Engine.Application;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>Fixes up a <see cref="UserInfo"/> before it is written to the database and after it is read.</summary>
public static class UserInfoExtend
{
    private const string TAG = nameof(UserInfoExtend);

    /// <summary>Replaces a null <see cref="UserInfo.extra"/> with an empty string.</summary>
    public static void Handle2Db(UserInfo? userInfo)
    {
        if (userInfo != null)
            userInfo.extra ??= "";
    }

    /// <summary>Parses <see cref="UserInfo.extra"/> into <see cref="UserInfo.extraObj"/> unless that is already set. Invalid JSON is logged.</summary>
    public static void HandleFromDb(UserInfo userInfo)
    {
        if (string.IsNullOrEmpty(userInfo.extra) || userInfo.extraObj != null)
            return;
        try
        {
            userInfo.extraObj = Json.ReadReceived<ExtraObj>(userInfo.extra, JsonStyle.Members);
        }
        catch (Exception)
        {
            CommonDataSDKLog.Error(TAG, "extra to extraObj err: extra = " + Secrets.Mask(userInfo.extra));
        }
    }
}
