namespace Plugins.ORVKCommonDataSDK;

[Serializable]
public sealed class UserMergeInfo
{
    public Dictionary<string, string>? kvkIdMap;
    public Dictionary<string, string>? serverMergeMap;
}
