using Engine.Application;
using Engine.Graphics;
using Engine.Text;
using QUON.Common;
using QUON.Common.IconAtlas;
using QUON.Resource;

namespace Outpost;

/// <summary>Images that are loaded by name, most of them into a dynamic atlas.</summary>
public sealed class PicturePage : Panel
{
    private const int Badges = 72;
    private const float TileSize = 92, SampleSize = 110;

    private readonly List<DynamicRawImage> images = [];
    private RenderTextureAtlas? icons;
    private TextureImage? page;

    public override void Build(Stack body)
    {
        Stack sides = body.Sides().Growing();
        Stack many = sides.Card("One atlas, one draw call").Growing();
        many.Text("Click a shield to make it gray.", Look.SmallSize, Look.QuietText);
        var tiles = many.Scroll().Fill<Tiles>("Shields");
        tiles.LeastWidth = TileSize;
        tiles.Height = TileSize;
        tiles.Spacing = Look.Gap / 2;
        for (int i = 0; i < Badges; i++)
            AddShield(tiles, i);
        many.Button("Others", Shuffle);

        Stack kinds = sides.Card("Other kinds of pictures").Growing();
        var samples = kinds.Fill<Tiles>("Samples");
        samples.LeastWidth = samples.Height = SampleSize;
        UITexture texture = Sample<UITexture>(samples, "texture");
        texture.SetTexture("badges/badge3", false);
        UITexture gray = Sample<UITexture>(samples, "gray");
        gray.SetTextureEx("badges/badge3", false, true);
        UIAtlasImage sprite = Sample<UIAtlasImage>(samples, "sprite");
        sprite.SetAtlasSprite("icons", "flame");
        sprite.Color = Look.Gold;
        AddFrames(samples);
        AddIcon(samples);
        kinds.Text("The atlas's page, with room for a gray copy of each shield:", Look.SmallSize, Look.QuietText);
        var ground = kinds.Fill<AspectFrame>("Page").Growing(minHeight: 260).Fill<TextureImage>("Ground");
        ground.Color = Look.Well;
        page = ground.Fill<TextureImage>("Atlas");
    }

    protected override void OnFrame()
    {
        page!.Texture = images[0].GetAtlasTexture();
        page.Color = page.Texture == null ? Look.Well : Color.White;
    }

    protected override void OnDestroyed()
    {
        UIIcon.loadRenderTextureAtlas = null;
        icons?.Dispose();
    }

    private static T Sample<T>(Tiles row, string caption) where T : UiGraphic
    {
        Stack cell = row.Column(4);
        T picture = cell.Fill<AspectFrame>("Frame").Sized(0, SampleSize).Fill<T>(caption);
        cell.Text(caption, Look.SmallSize, Look.QuietText, TextAnchor.UpperCenter);
        return picture;
    }

    private void AddShield(Tiles tiles, int number)
    {
        var image = tiles.Fill<DynamicRawImage>("Shield");
        image.SetIcon($"badges/badge{number}", false, false);
        image.SceneObject.Add<Button>().Clicked.Add(() => image.SetGray(!image.mIsGray));
        images.Add(image);
    }

    private void Shuffle()
    {
        foreach (DynamicRawImage image in images)
            image.SetIcon($"badges/badge{App.Random.Next(Badges)}", image.mIsGray, false);
    }

    private static void AddFrames(Tiles row)
    {
        var image = Sample<SpriteImage>(row, "frames");
        image.Color = Look.Blue;
        var frames = image.SceneObject.Add<FrameAnimForImage>();
        frames.image = image;
        frames.spriteAtlas = Library.Icons;
        frames.frameRate = 3;
        frames.isNativeSize = false;
        frames.spriteNames = ["flame", "drop", "spark", "shield"];
    }

    private void AddIcon(Tiles row)
    {
        icons = new RenderTextureAtlas(256, 256, PixelFormat.Rgba8, 160, 160, 2, (path, callback) =>
            AssetResPoolManager.Instance.RentAsset(ResourceType.Texture, path, callback));
        UIIcon.loadRenderTextureAtlas = _ => icons;
        TextureImage image = Sample<TextureImage>(row, "icon");
        image.SceneObject.Add<UIIcon>().SetIcon("badges/badge14", false);
    }
}
