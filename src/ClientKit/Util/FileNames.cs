using System.Text;

namespace ClientKit;

/// <summary>Turns untrusted strings into file names that cannot escape their folder.</summary>
internal static class FileNames
{
    private const string Forbidden = "/\\:*?\"<>|%";

    /// <summary>Returns an id as a single path segment, percent-encoding the characters that are special in paths.</summary>
    public static string Segment(string? id)
    {
        if (string.IsNullOrEmpty(id))
            return "";
        var segment = new StringBuilder(id.Length);
        for (int i = 0; i < id.Length; i++)
        {
            char c = id[i];
            // Encode a trailing dot or space: "." and ".." name other folders, and some file systems strip both characters.
            bool atEnd = i == id.Length - 1;
            if (char.IsControl(c) || Forbidden.Contains(c) || atEnd && c is '.' or ' ')
                segment.Append('%').Append(((int)c).ToString("X2"));
            else
                segment.Append(c);
        }

        return segment.ToString();
    }

    /// <summary>Returns the last path segment of an absolute URL, or null if it isn't a safe file name.</summary>
    public static string? FromUrl(string? url)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out Uri? uri))
            return null;
        string path = uri.AbsolutePath;
        string name = Uri.UnescapeDataString(path[(path.LastIndexOf('/') + 1)..]);
        return name is "" or "." or ".." || name.AsSpan().ContainsAny("/\\:\0") ? null : name;
    }
}
