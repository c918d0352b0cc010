using Engine.Application;
using Engine.Graphics;
using Engine.Ui;

/// <summary>Draws graphics in grayscale, using one shared material.</summary>
public static class UIShaderEffect
{
    private static Material? grayMat;

    static UIShaderEffect() => App.Ended += static () => grayMat = null;

    public static Material? GetGrayMat()
    {
        if (grayMat != null)
            return grayMat;
        if (Shader.Find("Custom/UI-Gray") is { } shader)
            grayMat = new Material(shader);
        else
            Log.Info("null");
        return grayMat;
    }

    public static void SetUIGray(UiGraphic graphic)
    {
        if (GetGrayMat() is not { } gray || graphic.Material == gray)
            return;
        graphic.Material = gray;
        graphic.MarkMaterialDirty();
    }

    /// <summary>Restores the default material of a gray graphic; any other material is left alone.</summary>
    public static void Recovery(UiGraphic graphic)
    {
        if (grayMat != null && graphic.Material == grayMat)
            graphic.Material = null;
    }
}
