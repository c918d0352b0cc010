namespace BrennAsset;

/// <summary>Packs files into an archive.</summary>
public sealed class BinaryFileWriter(string filePath) : BinaryFileBase(filePath)
{
    private readonly List<byte[]> contents = [];
    private long offset;

    public void Add(string name, byte[] bytes)
    {
        if (m_FileInfos.ContainsKey(name))
        {
            BrennLogger.Error($"File exits : {name}");
            return;
        }

        m_FileInfos.Add(name, new BinaryFileInfo(name, offset, bytes.Length));
        contents.Add(bytes);
        offset += bytes.Length;
    }

    public void Save()
    {
        using var data = new MemoryStream();
        foreach (byte[] bytes in contents)
            data.Write(bytes);
        WriteFile(data.ToArray());
    }

    /// <summary>Writes the archive with the current index and the caller's data block.</summary>
    public void WriteFile(byte[] fileDatas) => BinaryFileUtils.SerializeToBinary(m_FilePath, fileDatas, m_FileInfos);

    public override void Clear()
    {
        base.Clear();
        contents.Clear();
        offset = 0;
    }
}
