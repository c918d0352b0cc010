namespace ClientController;

/// <summary>The URLs of the version service, read from "server_list.json".</summary>
public class ServerListConfig
{
    public List<string>? DomainList;

    private int seq;

    /// <summary>Returns the URLs round-robin; null if there are none.</summary>
    public string? GetWebUrl()
    {
        if (DomainList is not { Count: > 0 })
            return null;
        int index = seq < DomainList.Count ? seq : 0;
        seq = index + 1;
        return DomainList[index];
    }

    public override string ToString() => $"DomainList: {string.Join(",", DomainList ?? [])}";
}
