/*
 * Recognizes one markup tag at the start of a span and describes it as a TextTag. TextLayout calls
 * TryRead at a '<' and skips Length code units on success; on false the '<' stays ordinary text,
 * so a malformed tag is displayed as written. TryRead cuts out what lies between the brackets and
 * matches the name, while the other methods parse the values. No state is kept between calls:
 * TextLayout's stacks pair opening and closing tags.
 */
using System.Globalization;

namespace Engine.Text;

/// <summary>Parses the markup tags b, i, size, color and quad.</summary>
internal static class TextMarkup
{
    private static readonly Dictionary<string, Color32> colors = new()
    {
        ["black"] = new(0, 0, 0),
        ["white"] = new(255, 255, 255),
        ["red"] = new(255, 0, 0),
        ["green"] = new(0, 128, 0),
        ["blue"] = new(0, 0, 255),
        ["yellow"] = new(255, 255, 0),
        ["cyan"] = new(0, 255, 255),
        ["aqua"] = new(0, 255, 255),
        ["magenta"] = new(255, 0, 255),
        ["fuchsia"] = new(255, 0, 255),
        ["grey"] = new(128, 128, 128),
        ["gray"] = new(128, 128, 128),
        ["silver"] = new(192, 192, 192),
        ["orange"] = new(255, 165, 0),
        ["purple"] = new(128, 0, 128),
        ["brown"] = new(165, 42, 42),
        ["lime"] = new(0, 255, 0),
        ["maroon"] = new(128, 0, 0),
        ["navy"] = new(0, 0, 128),
        ["olive"] = new(128, 128, 0),
        ["teal"] = new(0, 128, 128),
        ["lightblue"] = new(173, 216, 230),
        ["darkblue"] = new(0, 0, 160),
    };

    /// <summary>
    /// Finds names by span, without making a string for each tag. Must stay below colors, because
    /// static initializers run in textual order.
    /// </summary>
    private static readonly Dictionary<string, Color32>.AlternateLookup<ReadOnlySpan<char>> colorNames = colors.GetAlternateLookup<ReadOnlySpan<char>>();

    /// <summary>Parses the tag at the start of the text; returns false if there is no valid tag.</summary>
    public static bool TryRead(ReadOnlySpan<char> text, float size, out TextTag tag)
    {
        tag = default;
        // Stop at the next '<': searching on would rescan the rest of the text for every tag that is never closed.
        int end = text[0] == '<' ? text[1..].IndexOfAny('<', '>') + 1 : -1;
        // No bracket gives 0 and "<>" gives 1, so both fail here and inside[0] below exists. For
        // "<b>", end is 2 and Length 3.
        if (end < 2 || text[end] != '>')
            return false;
        tag.Length = end + 1;
        ReadOnlySpan<char> inside = text[1..end];
        tag.IsEnd = inside[0] == '/';
        if (tag.IsEnd)
            inside = inside[1..];

        int equals = inside.IndexOf('=');
        ReadOnlySpan<char> value = equals < 0 ? default : inside[(equals + 1)..].Trim('"');
        // Tested before the switch, where the text up to the first '=' would be "quad size"
        // instead of a bare name.
        if (inside.StartsWith("quad ") && !tag.IsEnd)
            return ReadPlaceholder(inside[5..], size, ref tag);
        switch (equals < 0 ? inside : inside[..equals])
        {
            case "b":
                tag.Kind = TagKind.Bold;
                return equals < 0;
            case "i":
                tag.Kind = TagKind.Italic;
                return equals < 0;
            case "size":
                tag.Kind = TagKind.Size;
                // A closing tag must have no value; an opening one without a value fails, since an
                // empty span is no number.
                return tag.IsEnd ? equals < 0 : TryNumber(value, out tag.Size);
            case "color":
                tag.Kind = TagKind.Color;
                return tag.IsEnd ? equals < 0 : TryColor(value, out tag.Color);
            default:
                return false;
        }
    }

    private static bool ReadPlaceholder(ReadOnlySpan<char> inside, float size, ref TextTag tag)
    {
        tag.Kind = TagKind.Placeholder;
        tag.Size = size;
        Vector2 shape = Vector2.One;
        foreach (Range range in inside.Split(' '))
        {
            ReadOnlySpan<char> part = inside[range];
            int equals = part.IndexOf('=');
            // Attributes without a valid number are skipped, so the tag still counts and keeps its
            // defaults.
            if (equals < 0 || !TryNumber(part[(equals + 1)..].TrimEnd('/'), out float number))
                continue;
            switch (part[..equals])
            {
                case "size":
                    tag.Size = number;
                    break;
                case "width":
                    shape.X = number;
                    break;
                case "height":
                    shape.Y = number;
                    break;
            }
        }

        // Multiplied after the loop so that the order of attributes doesn't matter: "size=20
        // width=1.5" gives (30, 20).
        tag.Placeholder = tag.Size * shape;
        return true;
    }

    private static bool TryNumber(ReadOnlySpan<char> text, out float number) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out number) && float.IsFinite(number) && number >= 0;

    private static bool TryColor(ReadOnlySpan<char> text, out Color32 color)
    {
        color = new(0, 0, 0);
        if (text.IsEmpty || text[0] != '#')
            return colorNames.TryGetValue(text, out color);
        text = text[1..];
        // Eight hex digits fill exactly 32 bits, so no accepted length can overflow.
        if (text.Length is not (3 or 4 or 6 or 8) || !uint.TryParse(text, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out uint bits))
            return false;
        color = text.Length switch
        {
            3 => new(Twice(bits >> 8), Twice(bits >> 4), Twice(bits)),
            4 => new(Twice(bits >> 12), Twice(bits >> 8), Twice(bits >> 4), Twice(bits)),
            6 => new((byte)(bits >> 16), (byte)(bits >> 8), (byte)bits),
            _ => new((byte)(bits >> 24), (byte)(bits >> 16), (byte)(bits >> 8), (byte)bits),
        };
        return true;
    }

    /// <summary>
    /// Repeats the lowest hex digit and masks off the higher ones: for "#f80", bits &gt;&gt; 4 is
    /// 0xF8, which leaves 8 and gives 8 * 17 = 0x88.
    /// </summary>
    private static byte Twice(uint digit) => (byte)((digit & 15) * 17);
}

/// <summary>A parsed markup tag.</summary>
internal struct TextTag
{
    public TagKind Kind;
    public bool IsEnd;
    public int Length;
    public float Size;
    public Color32 Color;
    /// <summary>
    /// X becomes the unit's width, Y the font size of its format.
    /// </summary>
    public Vector2 Placeholder;
}

/// <summary>
/// The values index TextLayout's array of stacks, which has one entry per member, so they must run
/// from 0 without gaps.
/// </summary>
internal enum TagKind
{
    Bold,
    Italic,
    Size,
    Color,
    Placeholder,
}
