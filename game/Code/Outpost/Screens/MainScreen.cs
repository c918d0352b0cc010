using Engine.Text;
using QUON.Common;

namespace Outpost;

/// <summary>The home screen, with a tile for each panel.</summary>
public sealed class MainScreen : StageBehaviour
{
    private const float TileWidth = 400, MinTileHeight = 160, MaxTileHeight = 220, IconSize = 60;

    /// <summary>Creates the screen on a new canvas, which the caller destroys.</summary>
    public static Canvas Open()
    {
        Canvas canvas = Parts.Canvas("Outpost", 0);
        canvas.Fill<MainScreen>("Main screen");
        return canvas;
    }

    protected override void OnCreated()
    {
        this.Fill<Cover>("Background").Texture = Library.Background;
        Stack page = this.Column(Look.Gap * 1.5f, Look.Margin);
        Stack heading = page.Column(spacing: 4);
        heading.Text("Outpost", Look.TitleSize).Style = TextStyle.Bold;
        heading.Text(Tables.News);

        var tiles = page.Page().Fill<Tiles>("Tiles").Growing();
        (tiles.LeastWidth, tiles.Height, tiles.MaxHeight) = (TileWidth, MinTileHeight, MaxTileHeight);
        foreach (PanelEntry entry in PanelList.All)
            AddTile(tiles, entry);
        // The fourth part of a version is only a content hash.
        string version = string.Join('.', GameVersion.GetResVersion().Split('.').Take(3));
        page.Text($"Version {version}", Look.SmallSize);
    }

    private void AddTile(Tiles tiles, PanelEntry entry)
    {
        Stack tile = tiles.Card();
        tile.Padding = Look.Gap;
        Stack heading = tile.Row();
        var icon = heading.Fill<SpriteImage>("Icon").Sized(IconSize, IconSize);
        icon.Sprite = Library.Icon(entry.Icon);
        icon.Color = entry.Color;
        icon.TakesPointer = false;
        heading.Text(entry.Title, Look.HeadSize).Growing().Style = TextStyle.Bold;
        tile.Text(entry.Summary, Look.SmallSize, Look.QuietText, TextAnchor.UpperLeft);
        tile.SceneObject.Add<Button>().Clicked.Add(() => PanelScreen.Open(entry, SceneObject));
    }
}
