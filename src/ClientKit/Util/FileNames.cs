using System.Text;

namespace ClientKit;

/// <summary>File names from texts of the outside, which must not lead out of their folder.</summary>
internal static class FileNames
{
    private const string Forbidden = "/\\:*?\"<>|%";

    /// <summary>An id as one segment of a path: ordinary ids as they are, what has a meaning in paths percent-encoded.</summary>
    public static string Segment(string? id)
    {
        if (string.IsNullOrEmpty(id))
            return "";
        var segment = new StringBuilder(id.Length);
        for (int i = 0; i < id.Length; i++)
        {
            char c = id[i];
            // A dot at the end makes the names of other folders; some systems drop it, and a blank too.
            bool atEnd = i == id.Length - 1;
            if (char.IsControl(c) || Forbidden.Contains(c) || atEnd && c is '.' or ' ')
                segment.Append('%').Append(((int)c).ToString("X2"));
            else
                segment.Append(c);
        }

        return segment.ToString();
    }

    /// <summary>The name of the file that an address points to; null when it is none.</summary>
    public static string? OfAddress(string? address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out Uri? uri))
            return null;
        string path = uri.AbsolutePath;
        string name = Uri.UnescapeDataString(path[(path.LastIndexOf('/') + 1)..]);
        return name is "" or "." or ".." || name.AsSpan().ContainsAny("/\\:\0") ? null : name;
    }
}
