using Engine.Application;
using Engine.Graphics;
using Engine.Ui;
using QUON.Common;

/// <summary>An image whose texture is loaded by path and packed into a <see cref="DynamicAtlas"/>.</summary>
public class DynamicRawImage : TextureImage
{
    public string? mCurPath;
    public bool mIsGray;
    /// <summary>Whether textures load synchronously.</summary>
    public bool m_IsSyn;
    /// <summary>Whether the rectangle is resized to each loaded texture.</summary>
    public bool m_IsNative;

    private DynamicAtlas? atlas;
    // The requested image, and the previous one, which stays on screen until the requested one has loaded.
    private ImageReference? current, last;
    private bool hasImage;
    private Action? iconLoaded;

    private DynamicAtlas Atlas => atlas ??= DynamicAtlasManager.GetInstance().GetDynamicAtlas(GetGroup());

    public DynamicAtlasGroup GetGroup() => DynamicAtlasGroup.Size_2048;

    /// <summary>Shows the texture at a path; null or empty clears it. The component releases the texture when it is disabled.</summary>
    public void SetIcon(string? icon, bool isGray, bool syn)
    {
        m_IsSyn = syn;
        if (current is { IsMissing: false } && icon == mCurPath && isGray == mIsGray)
            return;
        (mCurPath, mIsGray) = (icon, isGray);
        RetireCurrent();
        if (string.IsNullOrEmpty(icon))
        {
            Release(ref last);
            SetHasImage(false);
        }
        else if (IsActive)
        {
            current = new ImageReference(this, icon, isGray);
            Atlas.SetTexture(icon, isGray, syn, current.Callback);
        }
    }

    public void SetGray(bool gray)
    {
        if (gray != mIsGray)
            SetIcon(mCurPath, gray, m_IsSyn);
    }

    public void SetNative(bool native)
    {
        if (native == m_IsNative)
            return;
        m_IsNative = native;
        if (native && hasImage)
            SetNativeSize();
    }

    /// <summary>The atlas's callback: shows the given region of a page.</summary>
    public void LoadCallBack(Material? material, Rect uv)
    {
        if (this == null || material == null)
            return;
        Release(ref last);
        Material = material;
        Uv = uv;
        SetHasImage(true);
        if (m_IsNative)
            SetNativeSize();
        Callbacks.Run(ref iconLoaded);
    }

    /// <summary>Adds a callback that is invoked after each image has loaded. Disabling the component removes all callbacks.</summary>
    public void BindCallBack(Action action) => iconLoaded += action;

    public void UnBindCallBack(Action action) => iconLoaded -= action;

    public void ReleaseCallBack() => iconLoaded = null;

    /// <summary>The atlas page that holds the image; null while it isn't packed.</summary>
    public TargetTexture? GetAtlasTexture() => GetAtlasIndex() is >= 0 and var index ? Atlas.renderTexList[index] : null;

    /// <summary>The index of the atlas page that holds the image; -1 while it isn't packed.</summary>
    public int GetAtlasIndex() =>
        !string.IsNullOrEmpty(mCurPath) && Atlas.GetGetter().TryGetValue(DynamicAtlas.KeyOf(mCurPath, mIsGray), out GetImageData? image) ? image.texIndex : -1;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (current == null && !string.IsNullOrEmpty(mCurPath))
            SetIcon(mCurPath, mIsGray, m_IsSyn);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Release(ref current);
        SetHasImage(false);
        ReleaseCallBack();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Release(ref last);
        Release(ref current);
    }

    /// <summary>Draws nothing until an image has loaded.</summary>
    protected override void BuildMesh(VertexBuffer buffer)
    {
        if (hasImage)
            base.BuildMesh(buffer);
    }

    /// <summary>Keeps the current image as the previous one if it has loaded; otherwise cancels it.</summary>
    private void RetireCurrent()
    {
        if (current is { HasLoaded: true })
        {
            Release(ref last);
            (last, current) = (current, null);
        }
        else
        {
            Release(ref current);
        }
    }

    private void Release(ref ImageReference? image)
    {
        ImageReference? released = image;
        image = null;
        if (released != null)
            Atlas.RemoveImage(released.Path, released.IsGray, released.Callback);
    }

    private void SetHasImage(bool has)
    {
        if (hasImage == has)
            return;
        hasImage = has;
        MarkVerticesDirty();
    }

    /// <summary>One reference to an atlas image, with the callback that it was requested with.</summary>
    private sealed class ImageReference
    {
        private readonly DynamicRawImage owner;

        public ImageReference(DynamicRawImage owner, string path, bool isGray)
        {
            this.owner = owner;
            Path = path;
            IsGray = isGray;
            Callback = OnAtlasCallback;
        }

        public string Path { get; }
        public bool IsGray { get; }
        public OnCallBackMetRect Callback { get; }

        /// <summary>Whether the atlas has delivered the image at least once.</summary>
        public bool HasLoaded { get; private set; }

        /// <summary>Whether the atlas's last callback reported the image as unavailable.</summary>
        public bool IsMissing { get; private set; }

        private void OnAtlasCallback(Material? material, Rect uv)
        {
            IsMissing = material == null;
            HasLoaded |= !IsMissing;
            if (owner.current == this)
                owner.LoadCallBack(material, uv);
        }
    }
}
