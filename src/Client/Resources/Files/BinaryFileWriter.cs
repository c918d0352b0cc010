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

    public void Save() => WriteFile([.. _contents.SelectMany(bytes => bytes)]);

    /// <summary>Writes the present entries with a block of data that was made elsewhere.</summary>
    public void WriteFile(byte[] fileDatas) => BinaryFileUtils.SerializeToBinary(m_FilePath, fileDatas, m_FileInfos);

    public override void Clear()
    {
        base.Clear();
        _contents.Clear();
        _offset = 0;
    }
}
