namespace ClientController;

/// <summary>Where the version service is: the file "server_list.json".</summary>
public class ServerListConfig
{
    public List<string>? DomainList;

    private int seq;

    /// <summary>The addresses in turn; null without any.</summary>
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
