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
    // The previous image, which stays on screen until the current one has loaded.
    private string? lastPath;
    private bool lastIsGray;
    // The state of the current image, and whether any image is on screen.
    private bool isRequested, hasLoaded, isMissing, hasImage;
    private Action? iconLoaded;

    private DynamicAtlas Atlas => atlas ??= DynamicAtlasManager.GetInstance().GetDynamicAtlas(GetGroup());

    public DynamicAtlasGroup GetGroup() => DynamicAtlasGroup.Size_2048;

    /// <summary>Shows the texture at a path; null or empty clears it. The component releases the texture when it is disabled.</summary>
    public void SetIcon(string? icon, bool isGray, bool syn)
    {
        m_IsSyn = syn;
        if (isRequested && !isMissing && icon == mCurPath && isGray == mIsGray)
            return;
        if (hasLoaded)
        {
            ReleaseLastIcon();
            (lastPath, lastIsGray) = (mCurPath, mIsGray);
            isRequested = hasLoaded = false;
        }
        else
        {
            // Cancel the load that is still pending.
            ReleaseCurIcon();
        }

        (mCurPath, mIsGray) = (icon, isGray);
        if (string.IsNullOrEmpty(icon))
        {
            ReleaseLastIcon();
            SetHasImage(false);
        }
        else if (IsActive)
        {
            isRequested = true;
            Atlas.SetTexture(icon, isGray, syn, LoadCallBack);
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
        isMissing = material == null;
        if (isMissing)
            return;
        hasLoaded = true;
        ReleaseLastIcon();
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
        if (!isRequested && !string.IsNullOrEmpty(mCurPath))
            SetIcon(mCurPath, mIsGray, m_IsSyn);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        ReleaseCurIcon();
        SetHasImage(false);
        ReleaseCallBack();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        ReleaseLastIcon();
        ReleaseCurIcon();
    }

    /// <summary>Draws nothing until an image has loaded.</summary>
    protected override void BuildMesh(VertexBuffer buffer)
    {
        if (hasImage)
            base.BuildMesh(buffer);
    }

    private void ReleaseLastIcon()
    {
        if (lastPath != null)
            Atlas.RemoveImage(lastPath, lastIsGray, LoadCallBack);
        lastPath = null;
    }

    private void ReleaseCurIcon()
    {
        if (isRequested)
            Atlas.RemoveImage(mCurPath, mIsGray, LoadCallBack);
        isRequested = hasLoaded = isMissing = false;
    }

    private void SetHasImage(bool has)
    {
        if (hasImage == has)
            return;
        hasImage = has;
        MarkVerticesDirty();
    }
}
