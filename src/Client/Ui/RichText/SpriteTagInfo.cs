using Engine.Graphics;

namespace CustomRichText;

/// <summary>A picture in a text.</summary>
/// <param name="AtlasIndex">Which of the text's atlases holds it.</param>
/// <param name="Sprite">What it shows.</param>
/// <param name="Size">Width and height.</param>
/// <param name="StartIndex">Where its placeholder begins.</param>
internal readonly record struct SpriteTagInfo(int AtlasIndex, Sprite Sprite, Int2 Size, int StartIndex);
