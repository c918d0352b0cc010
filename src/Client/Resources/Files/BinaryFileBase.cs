namespace BrennAsset;

/// <summary>An archive of named files: one data block and an index into it.</summary>
public abstract class BinaryFileBase
{
    protected readonly string m_FilePath;
    protected readonly Dictionary<string, BinaryFileInfo> m_FileInfos = [];
    protected readonly Dictionary<string, byte[]> m_FileBytes = [];

    protected BinaryFileBase(string filePath) => m_FilePath = string.IsNullOrEmpty(filePath) ? throw new ArgumentException("File path is invalid.") : filePath;

    /// <summary>True once the archive has been read into memory. It stays true when single files are dropped after use.</summary>
    protected bool IsInMemory { get; private set; }

    public BinaryFileInfo GetFileInfo(string name) => m_FileInfos.GetValueOrDefault(name);

    public bool HasFile(string name)
    {
        if (!string.IsNullOrEmpty(name))
            return m_FileInfos.ContainsKey(name);
        BrennLogger.Error("Name is invalid.");
        return false;
    }

    /// <summary>Reads all files of the archive into memory.</summary>
    public void InitFileBytes() => InitFileBytes(File.ReadAllBytes(m_FilePath));

    public void InitFileBytes(byte[] bytes)
    {
        if (!BinaryFileUtils.DeserializeFromBinary(bytes, out Dictionary<string, BinaryFileInfo>? infos, out byte[]? data))
            return;
        Clear();
        IsInMemory = true;
        foreach ((string name, BinaryFileInfo info) in infos)
        {
            m_FileInfos.Add(name, info);
            if (GetFileBytes(data, name) is { } file)
                m_FileBytes.Add(name, file);
        }
    }

    /// <summary>Copies a file out of the archive's data block. Null if the name is unknown or the block is too short.</summary>
    public byte[]? GetFileBytes(byte[] bytes, string name)
    {
        if (string.IsNullOrEmpty(name))
            throw new ArgumentException("Name is invalid.");
        if (!m_FileInfos.TryGetValue(name, out BinaryFileInfo info))
            return null;
        if (info.m_Length == 0)
            return [];
        if (info.m_Offset <= bytes.Length - info.m_Length)
            return bytes.AsSpan((int)info.m_Offset, info.m_Length).ToArray();
        BrennLogger.Error($"Byte is not enouch : {name}");
        return null;
    }

    public virtual void Clear()
    {
        m_FileInfos.Clear();
        m_FileBytes.Clear();
        IsInMemory = false;
    }

    /// <summary>The position of a file in the archive's data block.</summary>
    public readonly struct BinaryFileInfo
    {
        public readonly string m_Name;
        public readonly long m_Offset;
        public readonly int m_Length;

        public BinaryFileInfo(string name, long offset, int length)
        {
            if (string.IsNullOrEmpty(name))
                throw new ArgumentException("Name is invalid.");
            if (offset < 0)
                throw new ArgumentException("Offset is invalid.");
            if (length < 0)
                throw new ArgumentException("Length is invalid.");
            m_Name = name;
            m_Offset = offset;
            m_Length = length;
        }

        public bool IsValid => !string.IsNullOrEmpty(m_Name);
    }
}
