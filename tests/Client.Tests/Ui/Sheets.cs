using System.Text;
using Engine.Application;
using Engine.Assets;
using Engine.Graphics;

namespace Client.Tests.Ui;

/// <summary>Builds sprite sheets and loads them from a bundle, as a game does.</summary>
internal static class Sheets
{
    /// <summary>A sheet with one row of square sprites.</summary>
    public static SpriteSheet Make(string name, int size, params string[] sprites)
    {
        var texture = new Texture(size * sprites.Length, size);
        texture.Write(Enumerable.Repeat(new Color32(255, 0, 0), texture.Width * texture.Height).ToArray());
        string entries = string.Join(", ", sprites.Select((sprite, i) => $"\"{sprite}\": [{i * size}, 0, {size}, {size}, 0.5, 0.5]"));
        string file = Path.Combine(Folders.Temporary, name + ".bundle");
        Bundle.Write(file,
        [
            ($"Assets/{name}.png", texture.ToPng()),
            ($"Assets/{name}.sprites", Encoding.UTF8.GetBytes($"{{ \"texture\": \"@Assets/{name}.png\", \"sprites\": {{ {entries} }} }}")),
        ]);
        return Bundle.Open(file)!.Load<SpriteSheet>($"Assets/{name}.sprites")!;
    }
}
