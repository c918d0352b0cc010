using Engine.Graphics;
using Engine.Ui;
using QUON.Common;
using QUON.Resource;
using varn;

/// <summary>An image that loads its texture by asset name or URL, and releases it when destroyed.</summary>
public class UITexture : TextureImage
{
    /// <summary>The asset name or URL.</summary>
    public string? mTexName;
    /// <summary>Whether the image is resized to each loaded texture.</summary>
    public bool mSetNative;
    public bool m_IsGray;
    /// <summary>Whether assets load synchronously; URLs never do.</summary>
    public bool m_IsSyn;

    // The requested texture, and the one that was on screen before it.
    private string? current, last;
    private bool hasLoaded, hasTexture;

    /// <summary>Loads and shows a texture, or the default icon if that fails. The previous texture stays on screen meanwhile.</summary>
    public void SetTexture(string? tex, bool syn)
    {
        m_IsSyn = syn;
        if (current != null && tex == mTexName)
            return;
        mTexName = tex;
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

        if (string.IsNullOrEmpty(tex))
        {
            Release(ref last);
            ShowTexture(null);
        }
        else if (IsActive)
        {
            current = tex;
            if (AssetsUtil.IsWebUrl(tex))
                NetImageDownloaderManager.instance.LoadTexture(tex, OnLoaded);
            else
                AssetResPoolManager.Instance.RentAsset(ResourceType.Texture, tex, OnLoaded, !syn);
        }
    }

    public void SetTextureEx(string? tex, bool setNative, bool isGray)
    {
        mSetNative = setNative;
        SetTexture(tex, syn: false);
        SetGray(isGray);
    }

    public void SetGray(bool gray)
    {
        if (gray == m_IsGray)
            return;
        m_IsGray = gray;
        if (gray)
            UIShaderEffect.SetUIGray(this);
        else
            Material = null;
    }

    public void SetNative(bool setNative)
    {
        mSetNative = setNative;
        if (setNative && hasTexture)
            SetNativeSize();
    }

    public void LoadDefaultTex() => SetTexture(UIResourceManager.s_default_icon, syn: false);

    protected override void OnCreated()
    {
        if (m_IsGray)
            UIShaderEffect.SetUIGray(this);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (current == null && !string.IsNullOrEmpty(mTexName))
            SetTexture(mTexName, m_IsSyn);
    }

    protected override void OnFrame()
    {
        // The downloader doesn't report that its last attempt has failed.
        if (current != null && !hasLoaded && AssetsUtil.IsWebUrl(current) && NetImageDownloaderManager.instance.HasFailed(current))
            LoadDefaultTex();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Release(ref last);
        Release(ref current);
    }

    /// <summary>Draws nothing until a texture has loaded.</summary>
    protected override void BuildMesh(VertexBuffer buffer)
    {
        if (hasTexture)
            base.BuildMesh(buffer);
    }

    private void Release(ref string? name)
    {
        string? released = name;
        name = null;
        if (released == null)
            return;
        if (!AssetsUtil.IsWebUrl(released))
            AssetResPoolManager.Instance.RecycleAsset(ResourceType.Texture, released, OnLoaded);
        else if (NetImageDownloaderManager.CheckInstance())
            NetImageDownloaderManager.instance.UnLoadTexture(released, OnLoaded);
    }

    private void OnLoaded(string key, AssetRequest? request) => OnLoaded(request is { isError: false } ? request.GetAsset<Texture>() : null);

    private void OnLoaded(Texture? texture)
    {
        // Another widget's callback may have destroyed this one.
        if (current == null)
            return;
        if (texture == null)
        {
            if (mTexName != UIResourceManager.s_default_icon)
                LoadDefaultTex();
            return;
        }

        hasLoaded = true;
        ShowTexture(texture);
        if (mSetNative)
            SetNativeSize();
    }

    private void ShowTexture(Texture? texture)
    {
        hasTexture = texture != null;
        Texture = texture;
        MarkVerticesDirty();
    }
}
