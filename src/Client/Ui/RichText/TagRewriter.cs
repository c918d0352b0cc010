using System.Globalization;
using System.Text;
using Engine.Application;
using Engine.Graphics;

namespace CustomRichText;

/// <summary>Extracts the sprite and link tags of a text and rewrites it for layout, with a placeholder quad for each sprite.</summary>
internal sealed class TagRewriter
{
    private const string OpeningTag = "<quon=", ClosingTag = "</quon>";

    private static readonly CultureInfo culture = CultureInfo.GetCultureInfo("en-US");

    private string? source;
    private int fontSize;
    private SpriteSheet?[] atlases = [];

    public string Output { get; private set; } = "";

    public List<SpriteTagInfo> Sprites { get; } = [];

    public List<HrefInfo> Links { get; } = [];

    /// <summary>Parses the text, unless the arguments are the same as in the last call.</summary>
    public void Read(string text, int fontSize, SpriteSheet?[] atlases)
    {
        if (text == source && fontSize == this.fontSize && atlases.AsSpan().SequenceEqual(this.atlases))
            return;
        (source, this.fontSize) = (text, fontSize);
        if (!atlases.AsSpan().SequenceEqual(this.atlases))
            this.atlases = [.. atlases];
        Sprites.Clear();
        Links.Clear();
        Output = text.Contains(OpeningTag, StringComparison.Ordinal) ? Rewrite(text) : text;
    }

    /// <summary>
    /// Finds the next "&lt;quon=VALUE&gt;INNER&lt;/quon&gt;"; VALUE has no white space, and neither is empty. Written by hand to stay linear:
    /// a regex rescans the rest of the text for every tag that is never closed.
    /// </summary>
    private static bool TryFindTag(string text, int from, out int start, out int valueEnd, out int innerEnd)
    {
        valueEnd = innerEnd = from;
        while ((start = text.IndexOf(OpeningTag, valueEnd, StringComparison.Ordinal)) >= 0)
        {
            valueEnd = start + OpeningTag.Length;
            while (valueEnd < text.Length && text[valueEnd] != '>' && !char.IsWhiteSpace(text[valueEnd]))
                valueEnd++;
            if (valueEnd + 2 > text.Length)
                return false;
            if (text[valueEnd] == '>' && valueEnd > start + OpeningTag.Length)
            {
                innerEnd = text.IndexOf(ClosingTag, valueEnd + 2, StringComparison.Ordinal);
                return innerEnd >= 0;
            }
        }

        return false;
    }

    private static int Number(ReadOnlySpan<char> text) => int.TryParse(text, NumberStyles.Integer, culture, out int number) ? number : 0;

    private string Rewrite(string text)
    {
        using var pooled = PooledText.Open();
        StringBuilder output = pooled.Builder;
        int done = 0;
        while (TryFindTag(text, done, out int start, out int valueEnd, out int innerEnd))
        {
            output.Append(text, done, start - done);
            done = innerEnd + ClosingTag.Length;
            string value = text[(start + OpeningTag.Length)..valueEnd], inner = text[(valueEnd + 1)..innerEnd];
            string[] parts = value.IndexOf('#', 1) > 0 ? value.Split('#') : [value, ""];
            string? second = parts.Length > 2 ? parts[2] : null;
            if (Number(parts[0]) is > 0 and int id)
                AddLink(output, id, parts[1], second, inner);
            else
                AddSprite(output, parts[1], second, inner);
        }

        return output.Append(text, done, text.Length - done).ToString();
    }

    private void AddLink(StringBuilder output, int id, string name, string? parameter, ReadOnlySpan<char> inner)
    {
        int start = output.Length;
        output.Append(inner);
        Links.Add(new HrefInfo(id, name, parameter, start, output.Length - 1));
    }

    private void AddSprite(StringBuilder output, string wantedWidth, string? wantedHeight, string inner)
    {
        if (FindSprite(inner, out int atlas) is not { } sprite)
        {
            output.Append(culture, $"<quad size={fontSize} width=1 height=1 />");
            return;
        }

        int start = output.Length;
        int width = Number(wantedWidth) is not 0 and var w ? w : (int)sprite.Texels.Width;
        int height = Number(wantedHeight) is not 0 and var h ? h : (int)sprite.Texels.Height;
        if (fontSize == 0)
        {
            width = height = 0;
            output.Append("<quad size=0 width=1 height=1 />");
        }
        else if (height > fontSize)
        {
            // Scale the sprite down to the font size, keeping its aspect ratio.
            output.Append(culture, $"<quad size={fontSize} width={(float)width / height} height=1 />");
            width = width * fontSize / height;
            height = fontSize;
        }
        else
        {
            output.Append(culture, $"<quad size={fontSize} width={(float)width / fontSize} height={(float)height / fontSize} />");
        }

        Sprites.Add(new SpriteTagInfo(atlas, sprite, new(width, height), start));
    }

    /// <summary>Looks up "name" in all atlases, and "atlas,name" in the named atlas (in the first, if none has that name).</summary>
    private Sprite? FindSprite(string inner, out int atlas)
    {
        if (inner.Split(',', 3) is [string atlasName, string spriteName, ..])
        {
            atlas = Math.Max(0, Array.FindIndex(atlases, sheet => sheet != null && sheet.Name == atlasName));
            return SpriteOf(atlas, spriteName);
        }

        for (atlas = 0; atlas < atlases.Length; atlas++)
        {
            if (SpriteOf(atlas, inner) is { } sprite)
                return sprite;
        }

        atlas = 0;
        return null;
    }

    private Sprite? SpriteOf(int atlas, string name) => atlas < atlases.Length && atlases[atlas] != null ? atlases[atlas]!.Find(name) : null;
}
