namespace BrennAsset;

/// <summary>Puts files together into an archive.</summary>
public sealed class BinaryFileWriter(string filePath) : BinaryFileBase(filePath)
{
    private readonly List<byte[]> _contents = [];
    private long _offset;

    public void Add(string name, byte[] bytes)
    {
        if (m_FileInfos.ContainsKey(name))
        {
            BrennLogger.Error($"File exits : {name}");
            return;
        }

        m_FileInfos.Add(name, new BinaryFileInfo(name, _offset, bytes.Length));
        _contents.Add(bytes);
        _offset += bytes.Length;
    }

    public void Save()
    {
        using var data = new MemoryStream();
        foreach (byte[] bytes in _contents)
            data.Write(bytes);
        WriteFile(data.ToArray());
    }

    /// <summary>Writes the present entries with a block of data that was made elsewhere.</summary>
    public void WriteFile(byte[] fileDatas) => BinaryFileUtils.SerializeToBinary(m_FilePath, fileDatas, m_FileInfos);

    public override void Clear()
    {
        base.Clear();
        _contents.Clear();
        _offset = 0;
    }
}
