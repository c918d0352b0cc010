namespace Plugins.ORVKStageMailSDK;

/// <summary>Reply data that holds one mail.</summary>
public class MailCmdGetMailDataReceiveData
{
    public ORVKMailData? mailData;
}
