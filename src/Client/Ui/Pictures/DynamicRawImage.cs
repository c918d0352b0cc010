using Engine.Graphics;
using Engine.Ui;
using QUON.Common;

/// <summary>An image whose picture stands on a page of the atlas that is filled while the game runs.</summary>
public class DynamicRawImage : TextureImage
{
    public string? mCurPath;
    public bool mIsGray;
    /// <summary>Whether pictures are loaded within the call.</summary>
    public bool m_IsSyn;
    /// <summary>Whether the image takes the picture's size.</summary>
    public bool m_IsNative;

    private DynamicAtlas? atlas;
    // What is asked for, and what stays on the screen until that has come.
    private Picture? current, last;
    private bool isShown, hasPicture;
    private Action? iconLoaded;

    private DynamicAtlas Atlas => atlas ??= DynamicAtlasManager.GetInstance().GetDynamicAtlas(GetGroup());

    public DynamicAtlasGroup GetGroup() => DynamicAtlasGroup.Size_2048;

    public void SetIcon(string? icon, bool isGray, bool syn)
    {
        m_IsSyn = syn;
        if (current is { IsMissing: false } && icon == mCurPath && isGray == mIsGray)
            return;
        (mCurPath, mIsGray) = (icon, isGray);
        MakeRoom();
        if (string.IsNullOrEmpty(icon))
        {
            GiveBack(ref last);
            SetPicture(false);
        }
        else if (isShown)
        {
            current = new Picture(this, icon, isGray);
            Atlas.SetTexture(icon, isGray, syn, current.Answer);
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
        if (native && hasPicture)
            SetNativeSize();
    }

    /// <summary>Shows where the atlas has put the picture.</summary>
    public void LoadCallBack(Material? material, Rect uv)
    {
        if (this == null || material == null)
            return;
        GiveBack(ref last);
        Material = material;
        Uv = uv;
        SetPicture(true);
        if (m_IsNative)
            SetNativeSize();
        iconLoaded?.Invoke();
    }

    /// <summary>Told of each picture that has come, until the image is switched off.</summary>
    public void BindCallBack(Action action) => iconLoaded += action;

    public void UnBindCallBack(Action action) => iconLoaded -= action;

    public void ReleaseCallBack() => iconLoaded = null;

    /// <summary>The page with the picture.</summary>
    public TargetTexture? GetAtlasTexture() => GetAtlasIndex() is >= 0 and var index ? Atlas.renderTexList[index] : null;

    /// <summary>The number of that page, -1 without one.</summary>
    public int GetAtlasIndex() =>
        !string.IsNullOrEmpty(mCurPath) && Atlas.GetGetter().TryGetValue(DynamicAtlas.KeyOf(mCurPath, mIsGray), out GetImageData? picture) ? picture.texIndex : -1;

    protected override void OnEnabled()
    {
        isShown = true;
        base.OnEnabled();
        if (current == null && !string.IsNullOrEmpty(mCurPath))
            SetIcon(mCurPath, mIsGray, m_IsSyn);
    }

    protected override void OnDisabled()
    {
        isShown = false;
        base.OnDisabled();
        GiveBack(ref current);
        SetPicture(false);
        ReleaseCallBack();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        GiveBack(ref last);
        GiveBack(ref current);
    }

    /// <summary>Nothing is drawn before there is a picture.</summary>
    protected override void BuildMesh(VertexBuffer buffer)
    {
        if (hasPicture)
            base.BuildMesh(buffer);
    }

    /// <summary>The picture on the screen stays held; one that is still on its way is no longer wanted.</summary>
    private void MakeRoom()
    {
        if (current is { HasCome: true })
        {
            GiveBack(ref last);
            (last, current) = (current, null);
        }
        else
        {
            GiveBack(ref current);
        }
    }

    private void GiveBack(ref Picture? picture)
    {
        Picture? given = picture;
        picture = null;
        if (given != null)
            Atlas.RemoveImage(given.Path, given.IsGray, given.Answer);
    }

    private void SetPicture(bool has)
    {
        if (hasPicture == has)
            return;
        hasPicture = has;
        MarkVerticesDirty();
    }

    /// <summary>A picture that the atlas holds for this image.</summary>
    private sealed class Picture
    {
        private readonly DynamicRawImage owner;

        public Picture(DynamicRawImage owner, string path, bool isGray)
        {
            (this.owner, Path, IsGray) = (owner, path, isGray);
            Answer = Take;
        }

        public string Path { get; }
        public bool IsGray { get; }
        public OnCallBackMetRect Answer { get; }

        /// <summary>Whether it has been shown.</summary>
        public bool HasCome { get; private set; }

        /// <summary>Whether the last answer was that there is none.</summary>
        public bool IsMissing { get; private set; }

        private void Take(Material? material, Rect uv)
        {
            IsMissing = material == null;
            HasCome |= !IsMissing;
            if (owner.current == this)
                owner.LoadCallBack(material, uv);
        }
    }
}
