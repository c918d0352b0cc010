namespace BrennAsset;

/// <summary>Reads and writes lists of files with their hashes.</summary>
public static class FileHashUtils
{
    public static bool SerializeToBinary(string savePath, Dictionary<string, FileHashData> files)
    {
        BinaryFileUtils.Write(savePath, buffer =>
        {
            buffer.WriteInt32(files.Count);
            foreach (FileHashData file in files.Values)
            {
                buffer.WriteUTF8(file.m_Path);
                buffer.WriteUTF8(file.m_Hash);
                buffer.WriteUTF8(file.m_FileName);
            }
        });
        return true;
    }

    public static bool DeserializeFromBinary(string filePath, [NotNullWhen(true)] out Dictionary<string, FileHashData>? files)
    {
        files = null;
        var buffer = new BufferReader(File.ReadAllBytes(filePath));
        if (!BinaryFileUtils.ReadSign(buffer))
            return false;
        files = [];
        for (int left = buffer.ReadInt32(); left > 0; left--)
        {
            var file = new FileHashData { m_Path = buffer.ReadUTF8(), m_Hash = buffer.ReadUTF8(), m_FileName = buffer.ReadUTF8() };
            files.Add(file.m_Path, file);
        }

        return true;
    }

    public struct FileHashData
    {
        public string m_Path;
        public string m_Hash;
        /// <summary>Not serialized.</summary>
        public int m_Tag;
        public string m_FileName;
    }
}
