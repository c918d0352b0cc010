using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using QUON.Common;
using QUON.Resource;
using varn;

/// <summary>Shows a sprite of an atlas in the scene.</summary>
public class UIAtlasImage_SpriteRender : StageBehaviour
{
    /// <summary>What shows it; the object's own until set.</summary>
    public DrawnSprite? m_SpriteRenderer;
    public string? mDynamicAtlasName = "";
    public string? mSpriteName = "";
    /// <summary>Templates have these two; they mean nothing in the scene.</summary>
    public bool mIsSetNative;
    public bool mIsGray;

    private SpriteSheet? atlas;
    private bool isRented;

    /// <summary>Another sprite of the atlas that is loaded.</summary>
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

    /// <summary>Gives the atlas back. What it showed stays on the screen.</summary>
    public void Clear()
    {
        // A name that came with the template was never asked for.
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
