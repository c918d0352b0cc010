using Client.Tests.Resources;
using Engine.Graphics;
using Engine.Hosting;

namespace Client.Tests.Ui;

/// <summary>Builds packages with textures whose four quadrants have different colours.</summary>
internal sealed class GameTextures : IDisposable
{
    public static readonly Color32 BottomLeft = new(200, 0, 0), BottomRight = new(0, 200, 0), TopLeft = new(0, 0, 200), TopRight = new(200, 200, 200);

    private readonly GamePackages packages = new();

    public GameTextures(params (string Name, int Width, int Height)[] textures)
    {
        using (new HeadlessHost())
        {
            foreach (var (name, width, height) in textures)
                packages.Add($"Main/Assets/BrennAssets/Texture/{name}.png", Png(width, height));
        }
    }

    public GamePackages Packages => packages;

    public HeadlessHost Start(bool drawing = false)
    {
        packages.Add("Main/bundles.json", """[{ "path": "", "builtIn": true }]""").Build();
        return packages.Start(drawing);
    }

    public void Dispose() => packages.Dispose();

    public static byte[] Png(int width, int height)
    {
        var texture = new Texture(width, height);
        var pixels = new Color32[width * height];
        for (int i = 0; i < pixels.Length; i++)
            pixels[i] = i / width < height / 2 ? (i % width < width / 2 ? BottomLeft : BottomRight) : i % width < width / 2 ? TopLeft : TopRight;
        texture.Write(pixels);
        return texture.ToPng();
    }
}
