using CustomScrollR;
using Engine.Application;
using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.DebugDemo;

/// <summary>The record of one page button.</summary>
public sealed class MailTypeBtnData(int id) : ScrollItemData(id)
{
    /// <summary>The page that the list screen shows.</summary>
    public static int mChooseMailType = ORVKStageMailSDK.mLockedMailType;

    public int mMailType;

    static MailTypeBtnData() => App.Ended += static () => mChooseMailType = ORVKStageMailSDK.mLockedMailType;

    public void RefreshMailBtnData(int id, int mailType)
    {
        mId = id;
        mMailType = mailType;
    }
}
