using Engine.Ui;

/// <summary>An image that shows a texture by its name or web address.</summary>
public class UITexture : TextureImage;
