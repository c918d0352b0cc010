using System.Text;
using ClientKit;

namespace Plugins.ORVKStageMailSDK;

/// <summary>One role's large mail contents, a file per mail.</summary>
internal sealed class MailContentFiles(string userCacheDir)
{
    // No mail's file starts like this: in an encoded id, two hex digits follow every percent sign.
    private const string PartialPrefix = "%partial-";

    private readonly string folder = userCacheDir + "/MailContentDir/";

    /// <summary>Replaces the file in one step, so that a crash cannot leave half a content. Throws when it cannot be written.</summary>
    public void Save(string? mailId, string? content)
    {
        Directory.CreateDirectory(folder);
        string partial = folder + PartialPrefix + Guid.NewGuid().ToString("N");
        try
        {
            using (var file = new FileStream(partial, FileMode.CreateNew))
            {
                file.Write(Encoding.UTF8.GetBytes(content ?? ""));
                file.Flush(flushToDisk: true);
            }

            File.Move(partial, PathOf(mailId), overwrite: true);
        }
        finally
        {
            File.Delete(partial);
        }
    }

    public string Read(string? mailId)
    {
        string path = PathOf(mailId);
        return File.Exists(path) ? Encoding.UTF8.GetString(File.ReadAllBytes(path)) : "";
    }

    public bool Delete(string? mailId)
    {
        string path = PathOf(mailId);
        if (!File.Exists(path))
            return false;
        File.Delete(path);
        return true;
    }

    /// <summary>Removes what a killed process was still writing.</summary>
    public void DeletePartialFiles()
    {
        if (Directory.Exists(folder))
            Array.ForEach(Directory.GetFiles(folder, PartialPrefix + "*"), File.Delete);
    }

    private string PathOf(string? mailId) => folder + FileNames.Segment(mailId);
}
