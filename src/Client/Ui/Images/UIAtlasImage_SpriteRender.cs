using Engine.Rendering;
using Engine.Scene;

/// <summary>Shows a sprite of an atlas in the scene.</summary>
public class UIAtlasImage_SpriteRender : StageBehaviour
{
    /// <summary>The renderer that shows the sprite; defaults to the one on the same object.</summary>
    public DrawnSprite? m_SpriteRenderer;
    public string? mDynamicAtlasName = "";
    public string? mSpriteName = "";
    /// <summary>Like <see cref="mIsGray"/>, stored in templates but without effect.</summary>
    public bool mIsSetNative;
    public bool mIsGray;

    private readonly RentedAtlas atlas;

    public UIAtlasImage_SpriteRender() => atlas = new RentedAtlas(ShowSprite);

    /// <summary>Shows another sprite of the current atlas, once that has loaded.</summary>
    public void SetSprite(string? name)
    {
        mSpriteName = name;
        if (atlas.Sheet != null)
            ShowSprite();
    }

    public void SetAtlasSprite(string? atlasName, string? spriteName)
    {
        (mDynamicAtlasName, mSpriteName) = (atlasName, spriteName);
        atlas.Change(atlasName, mayRent: WasCreated);
    }

    /// <summary>Returns the atlas to the pool. The current sprite stays on screen.</summary>
    public void Clear()
    {
        atlas.Release();
        mDynamicAtlasName = null;
    }

    protected override void OnCreated()
    {
        if (m_SpriteRenderer == null)
            m_SpriteRenderer = SceneObject.Get<DrawnSprite>();
        if (!string.IsNullOrEmpty(mSpriteName))
            atlas.Start(mDynamicAtlasName);
    }

    protected override void OnDestroyed() => Clear();

    private void ShowSprite()
    {
        if (m_SpriteRenderer != null)
            m_SpriteRenderer.Sprite = atlas.Sheet?.Find(mSpriteName ?? "");
    }
}
