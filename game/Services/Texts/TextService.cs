/*
 * Serves two texts from memory, a zip archive and a JSON table, at fixed paths. Both are settable
 * properties that the routes read at each request, so a new value is served from the next request
 * on without mapping again.
 */
using System.IO.Compression;
using System.Text;

namespace Services.Texts;

/// <summary>Serves the localization archive and the error-tip table that the configuration refers to.</summary>
public sealed class TextService : IService
{
    public const string ArchivePath = "/texts/common-texts.zip";
    public const string ErrorTipsPath = "/texts/error-tips.txt";

    public Traffic Traffic { get; } = new();

    /// <summary>A zip with one text table for each language.</summary>
    public byte[] Archive { get; set; } = Zip(
        ("ORVK_Common_Data_en.txt", "maintenance=The service rests. Try again in a few minutes.\n"),
        ("ORVK_Common_Data_zh.txt", "maintenance=服务器正在维护,请稍后再试。\n"));
    /// <summary>
    /// Setting the archive does not raise this number; whoever replaces the archive sets both.
    /// </summary>
    public int ArchiveVersion { get; set; } = 1;

    /// <summary>JSON that maps error codes to localization keys.</summary>
    public string ErrorTips { get; set; } = """{"1001":{"dialogId":"maintenance","tipType":1},"1002":{"dialogId":"","tipType":0}}""";
    public int ErrorTipsVersion { get; set; } = 1;

    public void Map(IEndpointRouteBuilder routes)
    {
        // Both routes must be mapped on the builder that Watch returns, or they bypass Traffic.
        routes = Traffic.Watch(routes);
        routes.MapGet(ArchivePath, () => Results.Bytes(Archive, "application/zip"));
        routes.MapGet(ErrorTipsPath, () => Results.Text(ErrorTips));
    }

    public static byte[] Zip(params (string Name, string Text)[] files)
    {
        using var bytes = new MemoryStream();
        // Disposing the archive writes the zip's central directory, so this block must end before
        // the bytes are read. It also closes the memory stream, on which ToArray still works.
        using (var archive = new ZipArchive(bytes, ZipArchiveMode.Create))
        {
            foreach (var (name, text) in files)
            {
                using Stream entry = archive.CreateEntry(name).Open();
                entry.Write(Encoding.UTF8.GetBytes(text));
            }
        }

        return bytes.ToArray();
    }
}
