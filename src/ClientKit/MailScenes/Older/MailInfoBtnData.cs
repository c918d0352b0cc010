using CustomScrollR;

namespace Package.Runtime.DebugDemo;

/// <summary>The record of one mail button. The mail itself stays in <see cref="MailDataCache"/>.</summary>
public sealed class MailInfoBtnData(int id) : ScrollItemData(id)
{
    public string mMailId { get; set; } = "";

    /// <summary>The page that the button is listed on, which may be the locked page or the send box.</summary>
    public int mExtraType { get; set; }
    public int mMailType { get; set; }
    public bool mChooseStatus { get; set; }

    public void RefreshMailBtnData(int id, string mailId, int mailType, int extraType, bool chooseStatus)
    {
        mId = id;
        mMailId = mailId;
        mMailType = mailType;
        mExtraType = extraType;
        mChooseStatus = chooseStatus;
    }
}
