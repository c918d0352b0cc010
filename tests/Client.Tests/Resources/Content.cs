using System.IO.Compression;
using System.Text;

namespace Client.Tests.Resources;

internal static class Content
{
    public static void WriteZip(string path, params (string Name, string Text)[] entries)
    {
        using var archive = new ZipArchive(File.Create(path), ZipArchiveMode.Create);
        foreach (var (name, text) in entries)
        {
            using Stream stream = archive.CreateEntry(name).Open();
            stream.Write(Encoding.UTF8.GetBytes(text));
        }
    }
}
