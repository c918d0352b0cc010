using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
using Engine.Ui;
using QUON.Common.IconAtlas;

/// <summary>Shows an icon from a <see cref="RenderTextureAtlas"/> in the <see cref="TextureImage"/> on the same object.</summary>
public class UIIcon : StageBehaviour
{
    /// <summary>Set by the game: returns the atlas for a group name.</summary>
    public static Func<string, RenderTextureAtlas?>? loadRenderTextureAtlas;

    /// <summary>The group name of the atlas that the icons come from.</summary>
    public string mGroup = "common140";

    private RenderTextureAtlas? atlas;
    private TextureImage? image;
    private string? path, lastPath;
    private bool isGray, wasGray, isHeld;

    static UIIcon() => App.Ended += static () => loadRenderTextureAtlas = null;

    private RenderTextureAtlas? Atlas => atlas ??= loadRenderTextureAtlas?.Invoke(mGroup);

    public TextureImage? GetRawImage() => image.OrNull() ?? (image = SceneObject.Get<TextureImage>());

    /// <summary>Shows an icon; null or empty hides it. The previous icon stays retained until the next change.</summary>
    public void SetIcon(string? icon, bool isGray)
    {
        if (Atlas == null || isHeld && icon == path && isGray == this.isGray)
            return;
        ReleaseLastIcon();
        if (isHeld)
        {
            if (string.IsNullOrEmpty(icon))
            {
                ReleaseCurIcon();
                path = null;
                return;
            }

            lastPath = path;
            wasGray = this.isGray;
            isHeld = false;
        }

        (path, this.isGray) = (icon, isGray);
        if (!IsActive)
            return;
        // GetIcon fails when the atlas is full; then there is nothing to release later.
        isHeld = Atlas.GetIcon(icon, null, isGray, out Material? material, out Rect uv);
        Show(material, uv);
    }

    public void SetGray(bool gray)
    {
        if (gray != isGray)
            SetIcon(path, gray);
    }

    protected override void OnCreated()
    {
        if (GetRawImage() is { } shown)
            shown.Enabled = isHeld;
    }

    protected override void OnEnabled() => ShowMissing();

    protected override void OnStarted() => ShowMissing();

    protected override void OnDisabled() => ReleaseCurIcon();

    protected override void OnDestroyed()
    {
        ReleaseLastIcon();
        ReleaseCurIcon();
    }

    private void ShowMissing()
    {
        if (!isHeld && !string.IsNullOrEmpty(path))
            SetIcon(path, isGray);
    }

    private void ReleaseLastIcon()
    {
        if (lastPath != null)
            atlas?.ReleaseIcon(lastPath, wasGray);
        lastPath = null;
    }

    private void ReleaseCurIcon()
    {
        if (!isHeld)
            return;
        isHeld = false;
        atlas?.ReleaseIcon(path, isGray);
        Show(null, default);
    }

    private void Show(Material? material, Rect uv)
    {
        if (GetRawImage() is not { } shown || shown == null)
            return;
        shown.Material = material;
        shown.Uv = uv;
        shown.Enabled = isHeld;
    }
}
