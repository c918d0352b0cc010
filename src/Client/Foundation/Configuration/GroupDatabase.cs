using Engine.Application;
using QUON.Config;

namespace QUON.Common.Config;

/// <summary>What both stores share: groups of named items, one group per file. Items are read from the file when they are asked for.</summary>
public abstract class GroupDatabase<TItem>
{
    private protected readonly Dictionary<string, TItem> items = [];
    private readonly List<GroupMetaInfo> groups = [];

    private protected GroupDatabase() { }

    /// <summary>Reads a file's index and gives the group's name; null when a group of that name is loaded already. The stream stays the caller's, and open.</summary>
    public string? AddToDatabaseFromStream(Stream stream)
    {
        stream.Position = 0;
        Span<byte> buffer = stackalloc byte[DatabaseStreamReader.LongestName];
        string name = DatabaseStreamReader.ReadName(stream, buffer);
        if (name.StartsWith(GameConfigOption.PathPre, StringComparison.Ordinal))
            name = name[GameConfigOption.PathPre.Length..];
        if (FindGroup(name) != null)
            return null;

        string assembly = Settings.Text("Config.GameAssembly") is { Length: > 0 } set ? set : typeof(ConfBattleUnit).Assembly.GetName().Name!;
        var group = new GroupMetaInfo(assembly, name);
        group.BindStream(stream);
        groups.Add(group);
        ReadIndex(group, stream, buffer);
        group.SetTypes(ReadTypeNames(stream, buffer));
        return name;
    }

    public GroupMetaInfo? FindGroup(string groupname) => groups.Find(group => group.GroupName == groupname);

    public GroupMetaInfo? RemoveGroup(string groupname)
    {
        GroupMetaInfo? found = groups.FindLast(group => group.GroupName == groupname);
        if (found != null)
            groups.Remove(found);
        return found;
    }

    /// <summary>Removes a group with its items and gives its stream to the caller, who may close it.</summary>
    public Stream? RemoveFromDatabase(string groupKey)
    {
        GroupMetaInfo? group = RemoveGroup(groupKey);
        if (group == null)
            return null;
        foreach (string? name in group.ItemNames)
        {
            if (name != null)
                items.Remove(name);
        }

        Stream? stream = group.UsedStream;
        group.Dispose();
        return stream;
    }

    /// <summary>Removes all. No stream is closed.</summary>
    public void Reset()
    {
        foreach (GroupMetaInfo group in groups)
            group.Dispose();
        groups.Clear();
        items.Clear();
    }

    private protected abstract void ReadIndex(GroupMetaInfo group, Stream stream, Span<byte> buffer);

    /// <summary>Names the group's items as they come, so that a file that ends too soon can be removed whole.</summary>
    private protected static string?[] BeginItems(GroupMetaInfo group, int count)
    {
        var names = new string?[count];
        group.SetItemNames(names);
        return names;
    }

    private static string[] ReadTypeNames(Stream stream, Span<byte> buffer)
    {
        var names = new string[DatabaseStreamReader.Backed(stream, DatabaseStreamReader.ReadUShort(stream))];
        for (int i = 0; i < names.Length; i++)
            names[i] = DatabaseStreamReader.ReadShortName(stream, buffer);
        return names;
    }
}
