using Engine.Graphics;
using Engine.Ui;
using QUON.Common;
using QUON.Resource;
using varn;

/// <summary>An image that shows a sprite by name. It rents the sprite's atlas from the asset pool and recycles it when destroyed.</summary>
public class UIAtlasImage : SpriteImage
{
    /// <summary>The name of the atlas that contains <see cref="mSpriteName"/>.</summary>
    public string? mDynamicAtlasName = "";
    public string? mSpriteName = "";
    /// <summary>Whether the image is resized to each sprite.</summary>
    public bool m_SetNative;
    public bool mIsGray;

    private SpriteSheet? atlas;
    private bool isCreated, isRented;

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
        mSpriteName = spriteName;
        if (atlasName == mDynamicAtlasName)
        {
            // If the atlas is still loading, its callback shows the new sprite.
            SetSpriteInternal();
            return;
        }

        Clear();
        mDynamicAtlasName = atlasName;
        if (string.IsNullOrEmpty(atlasName))
            Sprite = null;
        else if (isCreated)
            LoadInternal();
    }

    /// <summary>Returns the atlas to the pool. The current sprite stays on screen.</summary>
    public void Clear()
    {
        if (isRented)
            AssetResPoolManager.Instance.RecycleAsset(ResourceType.UIAtlas, mDynamicAtlasName, OnSpriteAtlasLoadComplete);
        isRented = false;
        mDynamicAtlasName = null;
        atlas = null;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        isCreated = true;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (!isRented && !string.IsNullOrEmpty(mDynamicAtlasName))
            LoadInternal();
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

    private void LoadInternal()
    {
        isRented = true;
        AssetResPoolManager.Instance.RentAsset(ResourceType.UIAtlas, mDynamicAtlasName, OnSpriteAtlasLoadComplete);
    }

    private void OnSpriteAtlasLoadComplete(string key, AssetRequest? request)
    {
        if (request == null)
            return;
        atlas = request.GetAsset<SpriteSheet>();
        SetSpriteInternal();
    }

    private void SetSpriteInternal()
    {
        if (atlas == null)
            return;
        Sprite = atlas.Find(mSpriteName ?? "");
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
