namespace Plugins.ORVKChatSDKV2;

/// <summary>An alliance with its members.</summary>
[Serializable]
public class ORVKAllianceInfo
{
    public string allianceId;
    public string allianceShortName;
    public List<ORVKUserInfo> allianceMembers = [];

    /// <summary>Also sets the alliance id and short name on each of the given members.</summary>
    public ORVKAllianceInfo(string allianceId, string allianceShortName, List<ORVKUserInfo>? allianceMembers)
    {
        this.allianceId = allianceId;
        this.allianceShortName = allianceShortName;
        foreach (ORVKUserInfo member in allianceMembers ?? [])
        {
            member.setAllianceId(allianceId);
            member.setAllianceShortName(allianceShortName);
            this.allianceMembers.Add(member);
        }
    }

    public static string? toJson(ORVKAllianceInfo? allianceInfo) => JsonHelper.toJson(allianceInfo);
}
