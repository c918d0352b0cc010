using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using QUON.Resource;
using varn;

/// <summary>Shows a whole texture in the scene, by its name.</summary>
public class DynamicSpriteRenderer : StageBehaviour
{
    public string? mCurPath;
    /// <summary>Whether textures are loaded within the call.</summary>
    public bool m_IsSyn;
    public DrawnSprite? m_SpriteRender;
    /// <summary>Whether the object stands at the picture's lower edge instead of its middle.</summary>
    public bool AnchorBottom;

    // What is asked for, what stays on the screen until that has come, and which one is on the screen.
    private AssetRequest? current, last, shown;
    private bool isAsking;

    public void SetIcon(string? icon, bool syn)
    {
        m_IsSyn = syn;
        if (current != null && icon == mCurPath)
            return;
        mCurPath = icon;
        if (current != null && current == shown)
        {
            GiveBack(ref last);
            (last, current) = (current, null);
        }
        else
        {
            GiveBack(ref current);
        }

        if (string.IsNullOrEmpty(icon))
        {
            GiveBack(ref last);
            return;
        }

        if (!IsActive)
            return;
        // A synchronous load answers before its request is known here.
        isAsking = true;
        current = syn ? AssetsManager.LoadAssetSync(icon, ResourceType.Texture, LoadCallBack) : AssetsManager.LoadAssetAsync(icon, ResourceType.Texture, LoadCallBack);
        isAsking = false;
    }

    /// <summary>Gives everything back.</summary>
    public void Clear()
    {
        GiveBack(ref last);
        GiveBack(ref current);
    }

    public void LoadCallBack(AssetRequest request)
    {
        if (request.isError || request != current && !isAsking || m_SpriteRender == null)
            return;
        shown = request;
        m_SpriteRender.Sprite = request.GetAsset<Texture>() is { } texture && texture != null
            ? new Sprite(texture, new Rect(0, 0, texture.Width, texture.Height), new(0.5f, AnchorBottom ? 0 : 0.5f))
            : null;
    }

    protected override void OnEnabled()
    {
        if (current == null && !string.IsNullOrEmpty(mCurPath))
            SetIcon(mCurPath, m_IsSyn);
    }

    protected override void OnDisabled() => GiveBack(ref current);

    protected override void OnDestroyed() => Clear();

    private void GiveBack(ref AssetRequest? request)
    {
        AssetRequest? given = request;
        request = null;
        if (given == null)
            return;
        given.RemoveCompleteCallBack(LoadCallBack);
        given.Release();
        // The one that is shown may have been asked for again: then it is held twice.
        if (given != shown || given == current || given == last)
            return;
        shown = null;
        if (m_SpriteRender != null)
            m_SpriteRender.Sprite = null;
    }
}
