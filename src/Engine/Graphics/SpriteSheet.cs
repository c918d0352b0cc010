using Engine.Scene;

namespace Engine.Graphics;

/// <summary>Named sprites of one texture.</summary>
public sealed class SpriteSheet : EngineObject
{
    private readonly Sprite[] sprites;

    internal SpriteSheet(Sprite[] sprites) => this.sprites = sprites;

    /// <summary>All sprites, in file order.</summary>
    public IReadOnlyList<Sprite> All => sprites;

    /// <summary>The sprite with this name; null when there is none.</summary>
    public Sprite? Find(string name) => Array.Find(sprites, sprite => sprite.Name == name);

    internal override EngineObject CopyAsset() => new SpriteSheet(sprites) { Name = Name + "(Clone)" };
}
