using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
using Engine.Ui;

/// <summary>A flipbook animation: shows the sprites of an atlas one after another.</summary>
public class FrameAnimForImage : StageBehaviour
{
    public SpriteImage? image;
    public SpriteSheet? spriteAtlas;
    /// <summary>The sprite name of each frame.</summary>
    public string[]? spriteNames;
    /// <summary>Frames per second.</summary>
    public int frameRate = 15;
    public bool isLoop = true;
    /// <summary>Whether the image is resized to each sprite.</summary>
    public bool isNativeSize = true;

    private Sprite?[] sprites = [];
    private float time;
    private int shownFrame = -1;

    public void PlayInternal(float changeTime)
    {
        if (spriteNames is not { Length: > 0 } names)
            return;
        time += changeTime;
        int frame = (int)(time * frameRate);
        if (frame >= names.Length)
            frame = isLoop ? frame % names.Length : names.Length - 1;
        if (frame == shownFrame)
            return;
        shownFrame = frame;
        if (image == null)
            return;
        image.Sprite = GetSprite(frame);
        if (isNativeSize)
            image.SetNativeSize();
    }

    public Sprite? GetSprite(int index)
    {
        if (spriteAtlas == null || spriteNames == null)
            return null;
        if (sprites.Length != spriteNames.Length)
            sprites = new Sprite?[spriteNames.Length];
        return sprites[index].OrNull() ?? (sprites[index] = spriteAtlas.Find(spriteNames[index]));
    }

    protected override void OnEnabled()
    {
        // The game may still change the pictures of a new one, and one that loops goes on where it was.
        if (shownFrame < 0 || isLoop)
            return;
        time = 0;
        PlayInternal(0);
    }

    protected override void OnStarted() => PlayInternal(0);

    protected override void OnFrame() => PlayInternal(Time.Delta);
}
