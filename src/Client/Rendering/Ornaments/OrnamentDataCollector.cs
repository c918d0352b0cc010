using System.Buffers.Binary;
using Engine.Application;

namespace SceneOrnament;

/// <summary>Reads and writes placement files: a little-endian record count followed by records of 73 bytes.</summary>
public static class OrnamentDataCollector
{
    private const int HeaderSize = sizeof(int), RecordSize = 73;
    private const int MeshOffset = 0, MaterialOffset = 4, PositionOffset = 8, RotationOffset = 20, ScaleOffset = 36;
    private const int CenterOffset = 48, ExtentsOffset = 60, FlagOffset = 72;

    /// <summary>The records of the file read last, and those that <see cref="Save"/> writes. Every <see cref="Read"/> replaces its content.</summary>
    public static readonly List<OrnamentIndividualityData> ListMeshIndividualityData = [];

    static OrnamentDataCollector() => App.Ended += ListMeshIndividualityData.Clear;

    /// <summary>Replaces the list's content with the file's records; bytes after the last record are ignored. A failure leaves the list as it was.</summary>
    /// <exception cref="InvalidDataException">The file is shorter than its record count requires.</exception>
    /// <exception cref="IOException">The file cannot be read.</exception>
    public static void Read(string path)
    {
        ReadOnlySpan<byte> file = File.ReadAllBytes(path);
        int count = file.Length >= HeaderSize ? BinaryPrimitives.ReadInt32LittleEndian(file) : 0;
        long requiredLength = HeaderSize + (long)RecordSize * Math.Max(count, 0);
        if (file.Length < requiredLength)
            throw new InvalidDataException($"The placement file {path} is truncated: it has {file.Length} bytes, but needs {requiredLength}.");

        ListMeshIndividualityData.Clear();
        for (int i = 0; i < count; i++)
            ListMeshIndividualityData.Add(ReadRecord(file.Slice(HeaderSize + i * RecordSize, RecordSize)));
    }

    /// <summary>Writes the list to a file. A failure leaves an existing file as it was.</summary>
    public static void Save(string path)
    {
        List<OrnamentIndividualityData> records = ListMeshIndividualityData;
        byte[] file = new byte[checked(HeaderSize + RecordSize * records.Count)];
        BinaryPrimitives.WriteInt32LittleEndian(file, records.Count);
        for (int i = 0; i < records.Count; i++)
            WriteRecord(file.AsSpan(HeaderSize + i * RecordSize, RecordSize), records[i]);

        string temporary = path + ".tmp";
        try
        {
            File.WriteAllBytes(temporary, file);
            File.Move(temporary, path, overwrite: true);
        }
        finally
        {
            if (File.Exists(temporary))
                File.Delete(temporary);
        }
    }

    private static OrnamentIndividualityData ReadRecord(ReadOnlySpan<byte> bytes) => new()
    {
        meshID = BinaryPrimitives.ReadInt32LittleEndian(bytes[MeshOffset..]),
        matID = BinaryPrimitives.ReadInt32LittleEndian(bytes[MaterialOffset..]),
        pos = ReadVector(bytes[PositionOffset..]),
        rotation = new(ReadVector(bytes[RotationOffset..]), BinaryPrimitives.ReadSingleLittleEndian(bytes[(RotationOffset + 12)..])),
        scale = ReadVector(bytes[ScaleOffset..]),
        bounds = new(ReadVector(bytes[CenterOffset..]), ReadVector(bytes[ExtentsOffset..])),
        alwaysDisplay = bytes[FlagOffset] == 1,
    };

    private static void WriteRecord(Span<byte> bytes, OrnamentIndividualityData record)
    {
        BinaryPrimitives.WriteInt32LittleEndian(bytes[MeshOffset..], record.meshID);
        BinaryPrimitives.WriteInt32LittleEndian(bytes[MaterialOffset..], record.matID);
        WriteVector(bytes[PositionOffset..], record.pos);
        WriteVector(bytes[RotationOffset..], new(record.rotation.X, record.rotation.Y, record.rotation.Z));
        BinaryPrimitives.WriteSingleLittleEndian(bytes[(RotationOffset + 12)..], record.rotation.W);
        WriteVector(bytes[ScaleOffset..], record.scale);
        WriteVector(bytes[CenterOffset..], record.bounds.Center);
        WriteVector(bytes[ExtentsOffset..], record.bounds.Extents);
        bytes[FlagOffset] = record.alwaysDisplay ? (byte)1 : (byte)0;
    }

    private static Vector3 ReadVector(ReadOnlySpan<byte> bytes) => new(
        BinaryPrimitives.ReadSingleLittleEndian(bytes),
        BinaryPrimitives.ReadSingleLittleEndian(bytes[4..]),
        BinaryPrimitives.ReadSingleLittleEndian(bytes[8..]));

    private static void WriteVector(Span<byte> bytes, Vector3 value)
    {
        BinaryPrimitives.WriteSingleLittleEndian(bytes, value.X);
        BinaryPrimitives.WriteSingleLittleEndian(bytes[4..], value.Y);
        BinaryPrimitives.WriteSingleLittleEndian(bytes[8..], value.Z);
    }
}
