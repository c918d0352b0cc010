using Engine.Application;
using QUON.Config;

namespace QUON.Common.Config;

/// <summary>Base of the record and sheet databases: named items in groups, one group per file, read from the file on demand.</summary>
public abstract class GroupDatabase<TItem>
{
    private protected readonly Dictionary<string, TItem> items = [];
    private readonly List<GroupMetaInfo> groups = [];

    private protected GroupDatabase() { }

    /// <summary>
    /// Reads a file's index and returns its group name; null when that group is already loaded.
    /// The caller owns the stream and must keep it open while the group is loaded.
    /// </summary>
    public string? AddToDatabaseFromStream(Stream stream)
    {
        stream.Position = 0;
        Span<byte> buffer = stackalloc byte[DatabaseStreamReader.MaxNameLength];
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

    /// <summary>Removes a group and its items. Returns its stream for the caller to close, or null when there is no such group.</summary>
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

    /// <summary>Removes all groups without closing their streams.</summary>
    public void Reset()
    {
        foreach (GroupMetaInfo group in groups)
            group.Dispose();
        groups.Clear();
        items.Clear();
    }

    private protected abstract void ReadIndex(GroupMetaInfo group, Stream stream, Span<byte> buffer);

    /// <summary>Gives the group its name array before it is filled, so that the items of a truncated file can still be removed.</summary>
    private protected static string?[] BeginItems(GroupMetaInfo group, int count)
    {
        var names = new string?[count];
        group.SetItemNames(names);
        return names;
    }

    private static string[] ReadTypeNames(Stream stream, Span<byte> buffer)
    {
        var names = new string[DatabaseStreamReader.CheckCount(stream, DatabaseStreamReader.ReadUShort(stream))];
        for (int i = 0; i < names.Length; i++)
            names[i] = DatabaseStreamReader.ReadShortName(stream, buffer);
        return names;
    }
}
