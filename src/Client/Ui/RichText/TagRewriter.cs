using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Engine.Application;
using Engine.Graphics;

namespace CustomRichText;

/// <summary>Extracts the sprite and link tags of a text and rewrites it for layout, with a placeholder quad for each sprite.</summary>
internal sealed class TagRewriter
{
    private static readonly CultureInfo culture = CultureInfo.GetCultureInfo("en-US");

    // Linear in the length of the text, which may come from another player.
    private static readonly Regex tag = new(@"<quon=([^>\n\s]+)>(.+?)</quon>", RegexOptions.Singleline | RegexOptions.NonBacktracking);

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
        Output = text.Contains("<quon=", StringComparison.Ordinal) ? Rewrite(text) : text;
    }

    private static int Number(ReadOnlySpan<char> text) => int.TryParse(text, NumberStyles.Integer, culture, out int number) ? number : 0;

    private string Rewrite(string text)
    {
        using var pooled = PooledText.Open();
        StringBuilder output = pooled.Builder;
        int done = 0;
        foreach (Match found in tag.Matches(text))
        {
            output.Append(text, done, found.Index - done);
            done = found.Index + found.Length;
            string value = found.Groups[1].Value, inner = found.Groups[2].Value;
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
