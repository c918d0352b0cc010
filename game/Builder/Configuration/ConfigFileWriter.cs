using System.Text;
using ProtoBuf.Meta;

namespace Builder.Configuration;

/// <summary>Writes the two configuration files of the client: "single_cfg.dat" and "sheet_cfg.dat".</summary>
public sealed class ConfigFileWriter
{
    private readonly BinaryWriter writer;
    private readonly List<string> typeNames = [];
    private readonly List<(long OffsetPlace, object Record)> records = [];

    private ConfigFileWriter(Stream stream, string groupName)
    {
        writer = new BinaryWriter(stream, Encoding.UTF8, leaveOpen: true);
        WriteName(groupName);
    }

    /// <summary>Writes named records.</summary>
    public static void Write(Stream stream, string groupName, IReadOnlyDictionary<string, object> records)
    {
        var file = new ConfigFileWriter(stream, groupName);
        file.writer.Write(checked((ushort)records.Count));
        foreach ((string name, object record) in records)
        {
            file.WriteName(name);
            file.WriteOffsetOf(record);
        }

        file.WriteTypesAndRecords();
    }

    /// <summary>Writes sheets, their rows in the order in which the client searches them.</summary>
    public static void Write(Stream stream, string groupName, params ConfigSheet[] sheets)
    {
        var file = new ConfigFileWriter(stream, groupName);
        file.writer.Write(checked((ushort)sheets.Length));
        long places = stream.Position;
        stream.Position += sheets.Length * sizeof(int);
        for (int i = 0; i < sheets.Length; i++)
        {
            file.Patch(places + i * sizeof(int), stream.Position);
            file.WriteSheet(sheets[i]);
        }

        file.WriteTypesAndRecords();
    }

    private void WriteSheet(ConfigSheet sheet)
    {
        WriteName(sheet.Name);
        if (sheet.ByKey == null)
        {
            writer.Write((uint)sheet.ById!.Count);
            foreach ((int id, object record) in sheet.ById.OrderBy(row => row.Key))
            {
                writer.Write(id);
                WriteOffsetOf(record);
            }

            return;
        }

        writer.Write((uint)sheet.ByKey.Count | 1u << 31);
        foreach ((string key, object record) in sheet.ByKey.OrderBy(row => row.Key, StringComparer.Ordinal))
        {
            WriteShortName(key);
            WriteOffsetOf(record);
        }
    }

    private void WriteTypesAndRecords()
    {
        typeNames.AddRange(records.Select(entry => entry.Record.GetType().FullName!).Distinct());
        writer.Write(checked((ushort)typeNames.Count));
        foreach (string name in typeNames)
            WriteShortName(name);
        foreach ((long place, object record) in records)
        {
            Patch(place, writer.BaseStream.Position);
            WriteRecord(record);
        }

        writer.Dispose();
    }

    private void WriteRecord(object record)
    {
        ProtoBufInheritSupport.AddType(record.GetType());
        using var body = new MemoryStream();
        RuntimeTypeModel.Default.Serialize(body, record);
        writer.Write((ushort)typeNames.IndexOf(record.GetType().FullName!));
        writer.Write((int)body.Length);
        writer.Write(body.GetBuffer(), 0, (int)body.Length);
    }

    private void WriteOffsetOf(object record)
    {
        records.Add((writer.BaseStream.Position, record));
        writer.Write(0);
    }

    private void Patch(long place, long offset)
    {
        long end = writer.BaseStream.Position;
        writer.BaseStream.Position = place;
        writer.Write(checked((int)offset));
        writer.BaseStream.Position = end;
    }

    private void WriteName(string name)
    {
        byte[] bytes = Encoding.UTF8.GetBytes(name);
        writer.Write(checked((ushort)bytes.Length));
        writer.Write(bytes);
    }

    private void WriteShortName(string name)
    {
        byte[] bytes = Encoding.UTF8.GetBytes(name);
        writer.Write(checked((byte)bytes.Length));
        writer.Write(bytes);
    }
}
