using Engine.Ui;

/// <summary>An image that shows a sprite by name. It rents the sprite's atlas from the asset pool and recycles it when destroyed.</summary>
public class UIAtlasImage : SpriteImage
{
    /// <summary>The name of the atlas that contains <see cref="mSpriteName"/>.</summary>
    public string? mDynamicAtlasName = "";
    public string? mSpriteName = "";
    /// <summary>Whether the image is resized to each sprite.</summary>
    public bool m_SetNative;
    public bool mIsGray;

    private readonly RentedAtlas atlas;

    public UIAtlasImage() => atlas = new RentedAtlas(ShowSprite);

    public bool setNative
    {
        get => m_SetNative;
        set
        {
            if (m_SetNative == value)
                return;
            m_SetNative = value;
            if (value && Sprite != null)
                SetNativeSize();
        }
    }

    public bool isGray
    {
        get => mIsGray;
        set
        {
            if (mIsGray == value)
                return;
            mIsGray = value;
            ShowGray();
        }
    }

    /// <summary>Shows a sprite, looking up its atlas in <see cref="AtlasSpriteMapData"/>.</summary>
    public void SetSprite(string? name) => SetAtlasSprite(string.IsNullOrEmpty(name) ? null : AtlasSpriteMapData.GetAtlasName(name), name);

    public void SetAtlasSprite(string? atlasName, string? spriteName)
    {
        (mDynamicAtlasName, mSpriteName) = (atlasName, spriteName);
        atlas.Change(atlasName, mayRent: WasCreated);
    }

    /// <summary>Returns the atlas to the pool. The current sprite stays on screen.</summary>
    public void Clear()
    {
        atlas.Release();
        mDynamicAtlasName = null;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        atlas.Start(mDynamicAtlasName);
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        ShowGray();
        if (m_SetNative && Sprite != null)
            SetNativeSize();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Clear();
    }

    /// <summary>Draws nothing without a sprite.</summary>
    protected override void BuildMesh(VertexBuffer buffer)
    {
        if (Sprite != null)
            base.BuildMesh(buffer);
    }

    private void ShowSprite()
    {
        Sprite = atlas.Sheet?.Find(mSpriteName ?? "");
        if (m_SetNative)
            SetNativeSize();
    }

    private void ShowGray()
    {
        if (mIsGray)
            UIShaderEffect.SetUIGray(this);
        else
            UIShaderEffect.Recovery(this);
    }
}
