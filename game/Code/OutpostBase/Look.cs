namespace Outpost;

/// <summary>The game's theme: colours, font sizes and spacing.</summary>
public static class Look
{
    public static readonly Color
        Text = Rgb(0xF4F1E6),
        QuietText = Rgb(0xA9B3D1),
        DarkText = Rgb(0x1B2036),
        Gold = Rgb(0xF2BC57),
        DeepGold = Rgb(0xDB8F3C),
        Green = Rgb(0x5CC98A),
        Blue = Rgb(0x5AA9E6),
        Red = Rgb(0xE5636B),
        Violet = Rgb(0xA98BE8),
        Card = Rgb(0x2A3358, 0.94f),
        LowCard = Rgb(0x1E2544, 0.94f),
        CardEdge = Rgb(0x4A568A, 0.8f),
        Well = Rgb(0x121730, 0.85f);

    /// <summary>Font sizes.</summary>
    public const int TitleSize = 60, HeadSize = 38, TextSize = 28, SmallSize = 23;

    /// <summary>The spacing between elements, inside a card, and at the window's edge.</summary>
    public const float Gap = 20, Inset = 28, Margin = 44;

    public const float ButtonHeight = 76, BarHeight = 34;

    /// <summary>Corner radii.</summary>
    public const float Round = 22, LowRound = 14;

    /// <summary>Wraps a text in colour markup.</summary>
    public static string In(Color color, string text)
    {
        Color32 letters = color.To32();
        return $"<color=#{letters.R:X2}{letters.G:X2}{letters.B:X2}>{text}</color>";
    }

    /// <summary>A colour from 0xRRGGBB.</summary>
    public static Color Rgb(int value, float opacity = 1) =>
        new((value >> 16 & 255) / 255f, (value >> 8 & 255) / 255f, (value & 255) / 255f, opacity);
}
