using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Engine.Application;
using Engine.Graphics;

namespace CustomRichText;

/// <summary>Finds pictures and links in a text, and makes the text that is laid out: with room for the pictures.</summary>
internal sealed partial class TagRewriter
{
    private static readonly CultureInfo culture = CultureInfo.GetCultureInfo("en-US");

    private string? source;
    private int fontSize;
    private SpriteSheet?[] atlases = [];

    public string Output { get; private set; } = "";

    public List<SpriteTagInfo> Pictures { get; } = [];

    public List<HrefInfo> Links { get; } = [];

    /// <summary>Does nothing while all is as it was at the last call.</summary>
    public void Read(string text, int fontSize, SpriteSheet?[] atlases)
    {
        if (text == source && fontSize == this.fontSize && atlases.AsSpan().SequenceEqual(this.atlases))
            return;
        (source, this.fontSize) = (text, fontSize);
        if (!atlases.AsSpan().SequenceEqual(this.atlases))
            this.atlases = [.. atlases];
        Pictures.Clear();
        Links.Clear();
        Output = text.Contains("<quon=", StringComparison.Ordinal) ? Rewrite(text) : text;
    }

    [GeneratedRegex(@"<quon=([^>\n\s]+)>(.+?)</quon>", RegexOptions.Singleline)]
    private static partial Regex Tag();

    private static int Number(ReadOnlySpan<char> text) => int.TryParse(text, NumberStyles.Integer, culture, out int number) ? number : 0;

    private string Rewrite(string text)
    {
        using var pooled = PooledText.Open();
        StringBuilder output = pooled.Builder;
        int done = 0;
        for (Match tag = Tag().Match(text); tag.Success; tag = tag.NextMatch())
        {
            output.Append(text, done, tag.Index - done);
            done = tag.Index + tag.Length;
            string value = tag.Groups[1].Value;
            string[] parts = value.IndexOf('#', 1) > 0 ? value.Split('#') : [value, ""];
            string? second = parts.Length > 2 ? parts[2] : null;
            if (Number(parts[0]) is > 0 and int id)
                AddLink(output, id, parts[1], second, tag.Groups[2].ValueSpan);
            else
                AddPicture(output, parts[1], second, tag.Groups[2].Value);
        }

        return output.Append(text, done, text.Length - done).ToString();
    }

    private void AddLink(StringBuilder output, int id, string name, string? parameter, ReadOnlySpan<char> inner)
    {
        int start = output.Length;
        output.Append(inner);
        Links.Add(new HrefInfo(id, name, parameter, start, output.Length - 1));
    }

    private void AddPicture(StringBuilder output, string wantedWidth, string? wantedHeight, string inner)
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
            // Made as high as the letters.
            output.Append(culture, $"<quad size={fontSize} width={(float)width / height} height=1 />");
            width = width * fontSize / height;
            height = fontSize;
        }
        else
        {
            output.Append(culture, $"<quad size={fontSize} width={(float)width / fontSize} height={(float)height / fontSize} />");
        }

        Pictures.Add(new SpriteTagInfo(atlas, sprite, new(width, height), start));
    }

    /// <summary>"name" is looked for in all atlases, "atlas,name" in that one.</summary>
    private Sprite? FindSprite(string inner, out int atlas)
    {
        int comma = inner.IndexOf(',');
        if (comma >= 0)
        {
            string atlasName = inner[..comma];
            atlas = Math.Max(0, Array.FindIndex(atlases, sheet => sheet != null && sheet.Name == atlasName));
            return SpriteOf(atlas, inner[(comma + 1)..]);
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
