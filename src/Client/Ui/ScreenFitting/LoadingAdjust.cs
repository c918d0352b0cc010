using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
using Engine.Ui;

/// <summary>Resizes a background image to cover the whole screen, keeping its aspect ratio.</summary>
public class LoadingAdjust : StageBehaviour
{
    /// <summary>With <see cref="setHeight"/>, the resolution that the panel was designed for.</summary>
    public float setWidth = 1080;
    public float setHeight = 1920;
    /// <summary>Whether the display's resolution replaces <see cref="setWidth"/> and <see cref="setHeight"/>.</summary>
    public bool Autofit;
    public TextureImage? bgRawImg;
    public SpriteImage? bgImg;
    /// <summary>With <see cref="defaultHeight"/>, the size assumed until the texture has loaded.</summary>
    public float defaultWidth = 1280;
    public float defaultHeight = 1920;

    private bool isWaiting;
    private float fittedAspect;

    private static float ScreenAspect => (float)Screen.Width / Screen.Height;

    private Texture? Background => bgRawImg.OrNull()?.Texture.OrNull() ?? bgImg.OrNull()?.Sprite?.Texture;

    public void AdjustSize(bool checkTex)
    {
        Texture? texture = Background;
        if (checkTex && texture == null)
            return;
        if (Autofit)
            TakeDisplaySize();

        float screen = fittedAspect = ScreenAspect, design = setWidth / setHeight;
        Vector2 area = screen < design ? new(setWidth, setHeight * design / screen) : new(setWidth * screen / design, setHeight);
        isWaiting = texture == null;
        if (texture != null)
            SetRawImageSize(texture.Width, texture.Height, area.X, area.Y);
        else
            SetRawImageSize(defaultWidth, defaultHeight, area.X, area.Y);
    }

    protected override void OnEnabled()
    {
        isWaiting = true;
        AdjustSize(checkTex: false);
    }

    protected override void OnFrame()
    {
        if (isWaiting || ScreenAspect != fittedAspect)
            AdjustSize(checkTex: true);
    }

    private void TakeDisplaySize()
    {
        Int2 display = Screen.DisplaySize;
        bool isUpright = Screen.Side is ScreenSide.Portrait or ScreenSide.PortraitUpsideDown;
        int shorter = Math.Min(display.X, display.Y), longer = Math.Max(display.X, display.Y);
        (setWidth, setHeight) = isUpright ? (shorter, longer) : (longer, shorter);
    }

    /// <summary>Resizes the rectangle to cover the area at the texture's aspect ratio; it overhangs along one axis.</summary>
    private void SetRawImageSize(float texW, float texH, float areaW, float areaH)
    {
        if (SceneObject.Get<UiRectangle>() is not { } rectangle)
            return;
        float shape = texW / texH;
        Vector2 size = shape > areaW / areaH ? new(shape * areaH, areaH) : new(areaW, areaW / shape);
        rectangle.SizeDifference += size - new Vector2(rectangle.Rect.Width, rectangle.Rect.Height);
    }
}
