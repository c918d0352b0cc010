using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using QUON.Common;
using QUON.Resource;
using varn;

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

    private SpriteSheet? atlas;
    private bool isRented;

    /// <summary>Shows another sprite of the current atlas; does nothing until the atlas has loaded.</summary>
    public void SetSprite(string? name)
    {
        if (atlas != null && m_SpriteRenderer != null)
            m_SpriteRenderer.Sprite = atlas.Find(name ?? "");
    }

    public void SetAtlasSprite(string? atlasName, string? spriteName)
    {
        mSpriteName = spriteName;
        if (atlasName == mDynamicAtlasName)
        {
            SetSprite(spriteName);
            return;
        }

        Clear();
        mDynamicAtlasName = atlasName;
        isRented = true;
        AssetResPoolManager.Instance.RentAsset(ResourceType.UIAtlas, atlasName, OnSpriteAtlasLoadComplete);
    }

    /// <summary>Returns the atlas to the pool. The current sprite stays on screen.</summary>
    public void Clear()
    {
        // An atlas name that came from the template was never rented.
        if (isRented)
            AssetResPoolManager.Instance.RecycleAsset(ResourceType.UIAtlas, mDynamicAtlasName, OnSpriteAtlasLoadComplete);
        isRented = false;
        mDynamicAtlasName = null;
        atlas = null;
    }

    protected override void OnCreated()
    {
        if (m_SpriteRenderer == null)
            m_SpriteRenderer = SceneObject.Get<DrawnSprite>();
    }

    protected override void OnDestroyed() => Clear();

    private void OnSpriteAtlasLoadComplete(string key, AssetRequest? request)
    {
        if (request == null)
            return;
        atlas = request.GetAsset<SpriteSheet>();
        SetSprite(mSpriteName);
    }
}
