namespace BrennAsset;

/// <summary>Reads files out of an archive, from memory or one by one from the disk.</summary>
/// <param name="onlyUseOnce">Whether bytes are dropped when they have been read from memory.</param>
public sealed class BinaryFileReader(string filePath, bool onlyUseOnce) : BinaryFileBase(filePath)
{
    private long dataStart = -1;

    public byte[]? ReadFileFromMemory(string name)
    {
        if (!IsInMemory)
            InitFileBytes();
        if (!m_FileBytes.TryGetValue(name, out byte[]? bytes))
            return null;
        if (onlyUseOnce)
            m_FileBytes.Remove(name);
        return bytes;
    }

    /// <summary>Reads one file from the disk without loading the whole archive. Null if it is missing or the archive is invalid.</summary>
    public byte[]? ReadFile(string name)
    {
        using FileStream file = File.OpenRead(m_FilePath);
        if (dataStart < 0 && !ReadIndex(file))
            return null;
        if (!m_FileInfos.TryGetValue(name, out BinaryFileInfo info))
            return null;
        if (info.m_Offset > file.Length - dataStart - info.m_Length)
        {
            BrennLogger.Error($"Byte is not enouch : {name}");
            return null;
        }

        var bytes = new byte[info.m_Length];
        file.Position = dataStart + info.m_Offset;
        file.ReadExactly(bytes);
        return bytes;
    }

    public void LogLength()
    {
        foreach ((string name, byte[] bytes) in m_FileBytes)
            Engine.Application.Log.Info($"{name} : {bytes.Length}");
    }

    public override void Clear()
    {
        base.Clear();
        dataStart = -1;
    }

    private bool ReadIndex(FileStream file)
    {
        const int head = sizeof(uint) + sizeof(int);
        var first = new byte[head];
        file.ReadExactly(first);
        var buffer = new BufferReader(first);
        if (!BinaryFileUtils.ReadSign(buffer))
            return false;
        file.Position += buffer.ReadInt32();
        var rest = new byte[file.Length - file.Position];
        file.ReadExactly(rest);
        foreach ((string name, BinaryFileInfo info) in BinaryFileUtils.ReadEntries(new BufferReader(rest)))
            m_FileInfos.TryAdd(name, info);
        dataStart = head;
        return true;
    }
}
