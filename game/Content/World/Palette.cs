namespace Content.World;

/// <summary>The colours that the island's models share.</summary>
internal static class Palette
{
    public const int Plaster = 0xF3E7CC, Timber = 0x7A5236, Planks = 0xB58552, Opening = 0x3E3444, Stone = 0xCFC9BF, DarkStone = 0x93939C;
    public const int Tiles = 0xD2573F, Slate = 0x4C74B8, Thatch = 0xDDAE52, Banner = 0xE5484F, Canvas = 0xFBF5E6;
}
