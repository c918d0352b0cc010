namespace Plugins.ORVKStageMailSDK;

/// <summary>Reply data that holds contents by content id.</summary>
public class MailCmdGetContentReceiveData
{
    public Dictionary<string, string>? mailContentMap;
}
