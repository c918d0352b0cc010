using Engine.Graphics;
using Engine.Ui;
using QUON.Common;

/// <summary>A UI image that loads its texture from a URL and releases it when destroyed.</summary>
public class UINetTexture : TextureImage
{
    public string textureUrl = "";
    /// <summary>Whether the widget resizes to the loaded texture.</summary>
    public bool mSetNative = true;
    public bool mIsGray;

    private string? curServerTextureUrl;
    private bool isLoading, isMissing;

    /// <summary>Loads another image. The current one stays visible until the new one arrives or has failed.</summary>
    public void SetUrl(string url)
    {
        textureUrl = url;
        Load();
    }

    public void SetNative(bool setNative)
    {
        mSetNative = setNative;
        if (setNative && Texture != null)
            SetNativeSize();
    }

    public void SetGray(bool gray)
    {
        if (mIsGray == gray)
            return;
        mIsGray = gray;
        ShowGray();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // A missing image is tried again whenever its list is opened, but not at each refresh. What the game shows instead stays.
        if (isMissing && NetImageDownloaderManager.instance.GetLoaderMap().TryGetValue(curServerTextureUrl!, out NetImageDownloader? missing))
            missing.tryCounter = NetImageDownloader.MAX_TRY_COUNTER;
        Load();
    }

    protected override void OnFrame()
    {
        // The downloader reports neither that its last attempt has failed, nor an image that arrives after it has passed null.
        if (isLoading && NetImageDownloaderManager.instance.HasFailed(curServerTextureUrl!))
            SetTexture(null);
        else if (isMissing && NetImageDownloaderManager.instance.GetLoaderMap().GetValueOrDefault(curServerTextureUrl!)?.texture is { } late)
            SetTexture(late);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Unload();
    }

    /// <summary>Draws nothing while there is no texture.</summary>
    protected override void BuildMesh(VertexBuffer buffer)
    {
        if (Texture != null)
            base.BuildMesh(buffer);
    }

    private void Load()
    {
        if (!WasCreated || curServerTextureUrl == textureUrl)
            return;
        bool hadUrl = !string.IsNullOrEmpty(curServerTextureUrl);
        Unload();
        curServerTextureUrl = textureUrl;
        isLoading = !string.IsNullOrEmpty(textureUrl);
        if (isLoading)
            NetImageDownloaderManager.instance.LoadTexture(textureUrl, SetTexture);
        else if (hadUrl)
            SetTexture(null);
    }

    private void Unload()
    {
        if (string.IsNullOrEmpty(curServerTextureUrl) || !NetImageDownloaderManager.CheckInstance())
            return;
        NetImageDownloaderManager.instance.UnLoadTexture(curServerTextureUrl, SetTexture);
        curServerTextureUrl = null;
    }

    private void SetTexture(Texture? texture)
    {
        isLoading = false;
        isMissing = texture == null && !string.IsNullOrEmpty(curServerTextureUrl);
        Texture = texture;
        if (texture != null && mSetNative)
            SetNativeSize();
        ShowGray();
    }

    private void ShowGray()
    {
        if (mIsGray)
            UIShaderEffect.SetUIGray(this);
        else
            Material = null;
    }
}
