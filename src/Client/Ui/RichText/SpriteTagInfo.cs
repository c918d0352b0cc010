using Engine.Graphics;

namespace CustomRichText;

/// <summary>An inline sprite in a text.</summary>
/// <param name="AtlasIndex">The index of the atlas that contains the sprite.</param>
/// <param name="Sprite">The sprite to draw.</param>
/// <param name="Size">The drawn size in canvas units.</param>
/// <param name="StartIndex">The index of its placeholder tag in the rewritten text.</param>
internal readonly record struct SpriteTagInfo(int AtlasIndex, Sprite Sprite, Int2 Size, int StartIndex);
