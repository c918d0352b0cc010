using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using QUON.Resource;
using varn;

/// <summary>Loads a texture by path and shows all of it as a sprite in the scene.</summary>
public class DynamicSpriteRenderer : StageBehaviour
{
    public string? mCurPath;
    /// <summary>Whether textures load synchronously.</summary>
    public bool m_IsSyn;
    public DrawnSprite? m_SpriteRender;
    /// <summary>Whether the sprite's pivot is at its bottom edge instead of its centre.</summary>
    public bool AnchorBottom;

    // The latest request, the previous one (kept until the latest has loaded), and whichever of them is on screen.
    private AssetRequest? current, last, shown;
    private bool isRequesting;

    public void SetIcon(string? icon, bool syn)
    {
        m_IsSyn = syn;
        if (current != null && icon == mCurPath)
            return;
        mCurPath = icon;
        if (current != null && current == shown)
        {
            Release(ref last);
            (last, current) = (current, null);
        }
        else
        {
            Release(ref current);
        }

        if (string.IsNullOrEmpty(icon))
        {
            Release(ref last);
            // A clone starts with the original's sprite.
            if (m_SpriteRender != null)
                m_SpriteRender.Sprite = null;
            return;
        }

        if (!IsActive)
            return;
        // A synchronous load invokes the callback before its request is stored in current.
        isRequesting = true;
        current = syn
            ? AssetsManager.LoadAssetSync(icon, ResourceType.Texture, LoadCallBack)
            : AssetsManager.LoadAssetAsync(icon, ResourceType.Texture, LoadCallBack);
        isRequesting = false;
    }

    /// <summary>Releases the textures and clears the sprite.</summary>
    public void Clear()
    {
        Release(ref last);
        Release(ref current);
    }

    public void LoadCallBack(AssetRequest request)
    {
        if (request.isError || request != current && !isRequesting || m_SpriteRender == null)
            return;
        shown = request;
        m_SpriteRender.Sprite = request.GetAsset<Texture>().OrNull() is { } texture
            ? new Sprite(texture, new Rect(0, 0, texture.Width, texture.Height), new(0.5f, AnchorBottom ? 0 : 0.5f))
            : null;
    }

    protected override void OnEnabled()
    {
        if (current == null && !string.IsNullOrEmpty(mCurPath))
            SetIcon(mCurPath, m_IsSyn);
    }

    protected override void OnDisabled() => Release(ref current);

    protected override void OnDestroyed() => Clear();

    private void Release(ref AssetRequest? request)
    {
        AssetRequest? released = request;
        request = null;
        if (released == null)
            return;
        released.RemoveCompleteCallBack(LoadCallBack);
        released.Release();
        // The request on screen may be held twice, as current and as last; keep the sprite until both are released.
        if (released != shown || released == current || released == last)
            return;
        shown = null;
        if (m_SpriteRender != null)
            m_SpriteRender.Sprite = null;
    }
}
