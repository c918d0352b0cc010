/*
 * Checks that a picture, once encoded to PNG and decoded again, is drawn the right way up by the
 * icon shader and leaves the rest of the target alone.
 */
using Engine.Graphics;
using Engine.Hosting;

namespace Engine.Tests.Graphics;

public sealed class BlitTests
{
    private static readonly Color32 white = new(255, 255, 255), red = new(255, 0, 0), green = new(0, 255, 0), blue = new(0, 0, 255), black = new(0, 0, 0);

    [Fact]
    public void An_icon_is_drawn_upright_into_its_rectangle_only()
    {
        using var host = new HeadlessHost(drawing: true);
        var picture = new Texture(2, 2);
        picture.Write([red, green, blue, black]);
        Texture icon = Texture.Decode(picture.ToPng())!;
        var target = new TargetTexture(4, 4);
        // White marks the pixels that the icon must not touch.
        Drawing.Blit(Texture.White, target);
        var material = new Material(Shader.Find("RenderTexture/IconRender")!);
        // Half of 4 by 4 is 2 by 2, so pixels 0, 1, 4 and 5 change.
        material.Set("_DrawRect", new Vector4(0, 0, 0.5f, 0.5f));
        Drawing.Blit(icon, target, material);
        Assert.Equal([red, green, white, white, blue, black, white, white, white, white, white, white, white, white, white, white], target.Read());
    }
}
