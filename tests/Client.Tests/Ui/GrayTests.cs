using Engine.Graphics;
using Engine.Hosting;
using Engine.Scene;
using Engine.Ui;

namespace Client.Tests.Ui;

public sealed class GrayTests
{
    [Fact]
    public void A_button_is_gray_while_it_cannot_be_clicked()
    {
        using var host = new HeadlessHost();
        var button = new SceneObject("button").Add<Button>();
        foreach (SpriteImage image in (SpriteImage[])[new SceneObject("plain").Add<SpriteImage>(), new SceneObject("atlas").Add<UIAtlasImage>()])
        {
            button.Target = image;
            button.Interactable = false;
            ObjectCommon.UpdateButtonGray(button);
            ObjectCommon.UpdateButtonGray(button);
            Assert.Same(UIShaderEffect.GetGrayMat(), image.Material);
            button.Interactable = true;
            ObjectCommon.UpdateButtonGray(button);
            Assert.NotSame(UIShaderEffect.GetGrayMat(), image.Material);
        }

        var own = new Material(Shader.Find("UI/Default")!);
        button.Target!.Material = own;
        UIShaderEffect.Recovery(button.Target);
        Assert.Same(own, button.Target.Material);
    }

    [Fact]
    public void A_picture_that_is_gray_in_its_template_starts_gray()
    {
        using var host = new HeadlessHost();
        var icon = new SceneObject("locked") { Active = false };
        var picture = icon.Add<UITexture>();
        picture.m_IsGray = true;
        icon.Active = true;
        Assert.Same(UIShaderEffect.GetGrayMat(), picture.Material);
    }
}
