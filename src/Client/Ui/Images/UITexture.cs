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
    private TextureReference? current, last;
    private bool isShown, hasTexture;

    /// <summary>Loads and shows a texture, or the default icon if that fails. The previous texture stays on screen meanwhile.</summary>
    public void SetTexture(string? tex, bool syn)
    {
        m_IsSyn = syn;
        if (current != null && tex == mTexName)
            return;
        mTexName = tex;
        if (current is { HasLoaded: true })
        {
            last?.Release();
            last = current;
        }
        else
        {
            // Cancel the load that is still pending.
            current?.Release();
        }

        current = null;
        if (string.IsNullOrEmpty(tex))
        {
            ReleaseAll();
            ShowTexture(null);
        }
        else if (isShown)
        {
            current = new TextureReference(this, tex);
            current.Load(syn);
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

    protected override void OnEnabled()
    {
        isShown = true;
        base.OnEnabled();
        if (current == null && !string.IsNullOrEmpty(mTexName))
            SetTexture(mTexName, m_IsSyn);
    }

    protected override void OnFrame()
    {
        // The downloader doesn't report that its last attempt has failed.
        if (current is { HasFailed: true })
            LoadDefaultTex();
    }

    protected override void OnDisabled()
    {
        isShown = false;
        base.OnDisabled();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        ReleaseAll();
    }

    /// <summary>Draws nothing until a texture has loaded.</summary>
    protected override void BuildMesh(VertexBuffer buffer)
    {
        if (hasTexture)
            base.BuildMesh(buffer);
    }

    private void ReleaseAll()
    {
        last?.Release();
        current?.Release();
        last = current = null;
    }

    private void OnLoaded(TextureReference reference, Texture? texture)
    {
        if (reference != current)
            return;
        if (texture == null)
        {
            if (mTexName != UIResourceManager.s_default_icon)
                LoadDefaultTex();
            return;
        }

        reference.HasLoaded = true;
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

    /// <summary>One reference to a pooled or downloaded texture, which may still be loading.</summary>
    private sealed class TextureReference(UITexture owner, string name)
    {
        private readonly bool isUrl = AssetsUtil.IsWebUrl(name);

        /// <summary>Whether the texture has loaded and was shown.</summary>
        public bool HasLoaded { get; set; }

        /// <summary>Whether the last attempt to load a URL has failed.</summary>
        public bool HasFailed => isUrl && !HasLoaded && NetImageDownloaderManager.instance.HasFailed(name);

        public void Load(bool synchronously)
        {
            if (isUrl)
                NetImageDownloaderManager.instance.LoadTexture(name, NetTextureCallBack);
            else
                AssetResPoolManager.Instance.RentAsset(ResourceType.Texture, name, OnTextureLoadComplete, !synchronously);
        }

        public void Release()
        {
            if (!isUrl)
                AssetResPoolManager.Instance.RecycleAsset(ResourceType.Texture, name, OnTextureLoadComplete);
            else if (NetImageDownloaderManager.CheckInstance())
                NetImageDownloaderManager.instance.UnLoadTexture(name, NetTextureCallBack);
        }

        private void NetTextureCallBack(Texture? texture) => owner.OnLoaded(this, texture);

        private void OnTextureLoadComplete(string key, AssetRequest? request) =>
            owner.OnLoaded(this, request is { isError: false } ? request.GetAsset<Texture>() : null);
    }
}
