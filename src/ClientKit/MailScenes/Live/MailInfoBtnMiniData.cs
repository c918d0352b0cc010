using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.DebugDemo;

/// <summary>What one cell of the live mail list shows.</summary>
public sealed class MailInfoBtnMiniData
{
    public ORVKMailData mMailData = null!;
    public bool mChooseStatus;

    public void RefreshMailBtnData(ORVKMailData mail, bool chooseStatus)
    {
        mMailData = mail;
        mChooseStatus = chooseStatus;
    }
}
