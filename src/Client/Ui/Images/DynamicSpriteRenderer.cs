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

    // The latest request, and the previous one, whose sprite stays on screen until the latest has loaded.
    private AssetRequest? current, last;
    private bool hasLoaded;

    public void SetIcon(string? icon, bool syn)
    {
        m_IsSyn = syn;
        if (current != null && icon == mCurPath)
            return;
        mCurPath = icon;
        if (hasLoaded)
        {
            Release(ref last);
            (last, current, hasLoaded) = (current, null, false);
        }
        else
        {
            // Cancel the load that is still pending.
            Release(ref current);
        }

        if (string.IsNullOrEmpty(icon))
            Clear();
        else if (IsActive)
            current = syn
                ? AssetsManager.LoadAssetSync(icon, ResourceType.Texture, LoadCallBack)
                : AssetsManager.LoadAssetAsync(icon, ResourceType.Texture, LoadCallBack);
    }

    /// <summary>Releases the textures and clears the sprite.</summary>
    public void Clear()
    {
        Release(ref last);
        Release(ref current);
        hasLoaded = false;
        if (m_SpriteRender != null)
            m_SpriteRender.Sprite = null;
    }

    public void LoadCallBack(AssetRequest request)
    {
        if (request.isError || m_SpriteRender == null)
            return;
        hasLoaded = true;
        m_SpriteRender.Sprite = request.GetAsset<Texture>().OrNull() is { } texture
            ? new Sprite(texture, new Rect(0, 0, texture.Width, texture.Height), new(0.5f, AnchorBottom ? 0 : 0.5f))
            : null;
    }

    protected override void OnEnabled()
    {
        if (current == null && !string.IsNullOrEmpty(mCurPath))
            SetIcon(mCurPath, m_IsSyn);
    }

    protected override void OnDisabled() => Clear();

    protected override void OnDestroyed() => Clear();

    private void Release(ref AssetRequest? request)
    {
        request?.RemoveCompleteCallBack(LoadCallBack);
        request?.Release();
        request = null;
    }
}
