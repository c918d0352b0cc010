namespace Plugins.ORVKStageMailSDK;

/// <summary>The local store's "param" of "get-updated-mail-list".</summary>
public class GetUpdateMailListParam
{
    public int count;
    public long fromTime;
    public string[]? mailIdArray;
    public bool needMailContent;

    public GetUpdateMailListParam()
    {
    }

    public GetUpdateMailListParam(IEnumerable<string> mailIds) => mailIdArray = [.. mailIds];
}
