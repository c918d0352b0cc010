/*
 * Maps sheet names to sheets and forwards row lookups to them. AddToDatabaseFromStream calls
 * ReadIndex, which keeps just the names, the ids or keys, and the row offsets in memory; the rows
 * stay in the file until a lookup reads them. Lookups in one file share its stream's position, so
 * they must not overlap.
 */
using Engine.Application;

namespace QUON.Common.Config;

/// <summary>The sheets of all loaded files.</summary>
public sealed class SheetDatabase : GroupDatabase<ISheetInfo>
{
    /// <summary>
    /// The top bit marks a key sheet and the lower 31 bits hold the row count: 0x80000003 is a key
    /// sheet of three rows, 0x00000003 an id sheet of three.
    /// </summary>
    private const uint KeySheetFlag = 1u << 31;
    /// <summary>
    /// An empty key still takes its length byte, so a row has at least 1 + 4 = 5 bytes, and three
    /// rows need at least 15.
    /// </summary>
    private const int MinKeyRowSize = sizeof(byte) + sizeof(int);
    private const int IdRowSize = 2 * sizeof(int);

    private SheetDatabase() { }

    /// <summary>
    /// Static initializers run before this body, so Instance is already set although it is declared
    /// below.
    /// </summary>
    static SheetDatabase() => App.Ended += Instance.Reset;

    public static SheetDatabase Instance { get; } = new();

    /// <summary>Deserializes a row on each call; null when it is missing or not a <typeparamref name="T"/>.</summary>
    public T? GetSheetItem<T>(string sheetName, int id) => items.TryGetValue(sheetName, out ISheetInfo? sheet) ? sheet.GetSheetItem<T>(id) : default;

    public T? GetSheetItem<T>(string sheetName, string key) => items.TryGetValue(sheetName, out ISheetInfo? sheet) ? sheet.GetSheetItem<T>(key) : default;

    public byte[]? GetSheetByte(string sheetName, int id, out string? typeName)
    {
        // The out value must be set here, because an unknown sheet name skips the call that would
        // set it.
        typeName = null;
        return items.TryGetValue(sheetName, out ISheetInfo? sheet) ? sheet.GetSheetBytes(id, out typeName) : null;
    }

    public byte[]? GetSheetByte(string sheetName, string key, out string? typeName)
    {
        typeName = null;
        return items.TryGetValue(sheetName, out ISheetInfo? sheet) ? sheet.GetSheetBytes(key, out typeName) : null;
    }

    /// <summary>The ids in ascending order. This is the sheet's internal array: don't modify it.</summary>
    public int[] GetSheetItemIds(string sheetName) => items.TryGetValue(sheetName, out ISheetInfo? sheet) ? sheet.GetItemIds() : [];

    /// <summary>The keys in ordinal order. This is the sheet's internal array: don't modify it.</summary>
    public string[] GetSheetItemKeys(string sheetName) => items.TryGetValue(sheetName, out ISheetInfo? sheet) ? sheet.GetItemKeys() : [];

    private protected override void ReadIndex(GroupMetaInfo group, Stream stream, Span<byte> buffer)
    {
        var offsets = new int[DatabaseStreamReader.CheckCount(stream, DatabaseStreamReader.ReadUShort(stream), sizeof(int))];
        for (int i = 0; i < offsets.Length; i++)
            offsets[i] = DatabaseStreamReader.ReadInt(stream);

        // The caller reads the type names next: in the file they follow the index of the last listed sheet.
        string?[] names = BeginItems(group, offsets.Length);
        for (int i = 0; i < offsets.Length; i++)
        {
            // Offsets count from the start of the stream, so the sheets needn't be adjacent.
            stream.Position = offsets[i];
            string name = DatabaseStreamReader.ReadName(stream, buffer);
            uint kindAndCount = DatabaseStreamReader.ReadUInt(stream);
            ISheetInfo sheet = (kindAndCount & KeySheetFlag) != 0
                ? ReadKeySheet(group, stream, kindAndCount & ~KeySheetFlag, buffer)
                : ReadIdSheet(group, stream, kindAndCount);
            // The first sheet of a name wins. A rejected one leaves names[i] null, so that
            // removing this group doesn't remove another group's sheet.
            if (items.TryAdd(name, sheet))
                names[i] = name;
            else
                LeveledLog.Error($"Sheet '{name}' is already existed !");
        }
    }

    private static KeySheetData ReadKeySheet(GroupMetaInfo group, Stream stream, long count, Span<byte> buffer)
    {
        // The count is a long, so multiplying it by the row size in CheckCount can't overflow.
        var keys = new string[DatabaseStreamReader.CheckCount(stream, count, MinKeyRowSize)];
        var offsets = new int[keys.Length];
        for (int i = 0; i < keys.Length; i++)
        {
            keys[i] = DatabaseStreamReader.ReadShortName(stream, buffer);
            offsets[i] = DatabaseStreamReader.ReadInt(stream);
        }

        // Rows keep their file order, so the file must store them sorted by ordinal key for the
        // binary search.
        return new KeySheetData(group, keys.Length, keys, offsets);
    }

    private static IdSheetData ReadIdSheet(GroupMetaInfo group, Stream stream, long count)
    {
        // A row is an id and an offset, 8 bytes in all, so 100 rows need 800 bytes left in the
        // stream.
        var ids = new int[DatabaseStreamReader.CheckCount(stream, count, IdRowSize)];
        var offsets = new int[ids.Length];
        for (int i = 0; i < ids.Length; i++)
        {
            ids[i] = DatabaseStreamReader.ReadInt(stream);
            offsets[i] = DatabaseStreamReader.ReadInt(stream);
        }

        return new IdSheetData(group, ids.Length, ids, offsets);
    }
}
