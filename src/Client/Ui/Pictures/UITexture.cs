using Engine.Graphics;
using Engine.Ui;
using QUON.Common;
using QUON.Resource;
using varn;

/// <summary>An image that shows a texture by its name or web address.</summary>
public class UITexture : TextureImage
{
    /// <summary>The name or address.</summary>
    public string? mTexName;
    /// <summary>Whether the image takes the texture's size.</summary>
    public bool mSetNative;
    public bool m_IsGray;
    /// <summary>Whether textures are loaded within the call.</summary>
    public bool m_IsSyn;

    // What is asked for, and what was on the screen before it.
    private Picture? current, last;
    private bool isShown, hasPicture;

    /// <summary>Shows another texture. The one before stays on the screen until it has come.</summary>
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
            // Still on its way, and no longer wanted.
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

    /// <summary>Nothing is drawn before there is a picture.</summary>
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

    /// <summary>A texture that this image has borrowed, or has asked for.</summary>
    private sealed class Picture(UITexture owner, string name)
    {
        private readonly bool isOnTheWeb = AssetsUtil.IsWebUrl(name);

        /// <summary>Whether it has been shown.</summary>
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
