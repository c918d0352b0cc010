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
    private Picture? current, last;
    private bool isShown, hasPicture;

    /// <summary>Loads and shows a texture, or the default icon if that fails. The previous texture stays on screen meanwhile.</summary>
    public void SetTexture(string? tex, bool syn)
    {
        m_IsSyn = syn;
        if (current != null && tex == mTexName)
            return;
        mTexName = tex;
        if (current is { HasCome: true })
        {
            last?.GiveBack();
            last = current;
        }
        else
        {
            // Cancel the load that is still pending.
            current?.GiveBack();
        }

        current = null;
        if (string.IsNullOrEmpty(tex))
        {
            GiveBackAll();
            SetPicture(null);
        }
        else if (isShown)
        {
            current = new Picture(this, tex);
            current.Ask(syn);
        }
    }

    public void SetTextureEx(string? tex, bool setNative, bool isGray)
    {
        mSetNative = setNative;
        SetTexture(tex, false);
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
        if (setNative && hasPicture)
            SetNativeSize();
    }

    public void LoadDefaultTex() => SetTexture(UIResourceManager.s_default_icon, false);

    protected override void OnEnabled()
    {
        isShown = true;
        base.OnEnabled();
        if (current == null && !string.IsNullOrEmpty(mTexName))
            SetTexture(mTexName, m_IsSyn);
    }

    protected override void OnDisabled()
    {
        isShown = false;
        base.OnDisabled();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        GiveBackAll();
    }

    /// <summary>Draws nothing until a texture has loaded.</summary>
    protected override void BuildMesh(VertexBuffer buffer)
    {
        if (hasPicture)
            base.BuildMesh(buffer);
    }

    private void GiveBackAll()
    {
        last?.GiveBack();
        current?.GiveBack();
        last = current = null;
    }

    private void Take(Picture picture, Texture? texture)
    {
        if (picture != current)
            return;
        if (texture == null)
        {
            if (mTexName != UIResourceManager.s_default_icon)
                LoadDefaultTex();
            return;
        }

        picture.HasCome = true;
        SetPicture(texture);
        if (mSetNative)
            SetNativeSize();
    }

    private void SetPicture(Texture? texture)
    {
        hasPicture = texture != null;
        Texture = texture;
        MarkVerticesDirty();
    }

    /// <summary>One reference to a pooled or downloaded texture, which may still be loading.</summary>
    private sealed class Picture(UITexture owner, string name)
    {
        private readonly bool isOnTheWeb = AssetsUtil.IsWebUrl(name);

        /// <summary>Whether the texture has loaded and was shown.</summary>
        public bool HasCome { get; set; }

        public void Ask(bool synchronously)
        {
            if (isOnTheWeb)
                NetImageDownloaderManager.instance.LoadTexture(name, NetTextureCallBack);
            else
                AssetResPoolManager.Instance.RentAsset(ResourceType.Texture, name, OnTextureLoadComplete, !synchronously);
        }

        public void GiveBack()
        {
            if (!isOnTheWeb)
                AssetResPoolManager.Instance.RecycleAsset(ResourceType.Texture, name, OnTextureLoadComplete);
            else if (NetImageDownloaderManager.CheckInstance())
                NetImageDownloaderManager.instance.UnLoadTexture(name, NetTextureCallBack);
        }

        private void NetTextureCallBack(Texture? texture) => owner.Take(this, texture);

        private void OnTextureLoadComplete(string key, AssetRequest? request) =>
            owner.Take(this, request is { isError: false } ? request.GetAsset<Texture>() : null);
    }
}
