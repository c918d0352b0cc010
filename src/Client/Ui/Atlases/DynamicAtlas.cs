using Engine.Application;
using Engine.Graphics;
using QUON.Resource;
using varn;

namespace QUON.Common;

/// <summary>
/// Packs images that are loaded at run time into large pages, so that the widgets on one page can share a draw call.
/// Images are reference counted; an unused one stays on its page until the space is needed.
/// </summary>
public class DynamicAtlas
{
    private const int Padding = 1;

    private readonly Dictionary<string, GetImageData> images = [];
    private readonly List<TargetTexture> pages = [];
    private readonly List<Material> materials = [];
    private readonly List<RectanglePacker> packers = [];
    private int unloadsBefore = VarnSystemImpl.ForcedUnloads;

    public DynamicAtlas(DynamicAtlasGroup group)
    {
        atlasWidth = atlasHeight = (int)group;
        CreateNewAtlas();
    }

    public int atlasWidth { get; }

    public int atlasHeight { get; }

    public List<TargetTexture> renderTexList => pages;

    /// <summary>The requested images by path; the key of a gray copy starts with "#".</summary>
    public Dictionary<string, GetImageData> GetGetter() => images;

    /// <summary>The packer of each page.</summary>
    public List<RectanglePacker> GetFreeAreas() => packers;

    /// <summary>
    /// Retains an image and loads it if needed; balance each call with <see cref="RemoveImage"/>. The callback runs on the main thread,
    /// during the call or later, and again whenever the image moves. It gets a null material on failure and while the page is repacked.
    /// </summary>
    public void SetTexture(string? path, bool isGray, bool isSyn, OnCallBackMetRect? callback)
    {
        if (string.IsNullOrEmpty(path))
        {
            Answer(callback, null, default);
            return;
        }

        // After an update the pictures may look different.
        if (unloadsBefore != VarnSystemImpl.ForcedUnloads)
        {
            unloadsBefore = VarnSystemImpl.ForcedUnloads;
            for (int page = 0; page < pages.Count; page++)
                Repack(page);
        }

        if (!images.TryGetValue(KeyOf(path, isGray), out GetImageData? image))
            image = Add(path, isGray);
        image.Retain();
        image.CallBacks += callback;
        if (image.texIndex >= 0)
        {
            Answer(callback, materials[image.texIndex], image.rect);
            return;
        }

        if (image.Load is { isDone: false } || TryReuseRectangle(image))
            return;
        Load(image, isSyn);
        if (image.Load == null)
            image.Notify(null, default);
        else if (!isSyn && image.Load is { isDone: true, isError: false })
            Pack(image, image.Load);
    }

    /// <summary>Releases one reference to an image and unsubscribes the callback that was passed to <see cref="SetTexture"/>.</summary>
    public void RemoveImage(string? path, bool isGray, OnCallBackMetRect? callBack)
    {
        if (string.IsNullOrEmpty(path) || !images.TryGetValue(KeyOf(path, isGray), out GetImageData? image))
            return;
        image.CallBacks -= callBack;
        image.Release();
        if (!image.IsUnused())
            return;
        images.Remove(image.key);
        DropLoad(image);
        DynamicAtlasManager.GetInstance().ReleaseGetImageData(image);
    }

    /// <summary>Adds an empty, transparent page.</summary>
    public void CreateNewAtlas()
    {
        TargetTexture page = CommonUtils.CreateDynamicAtlasRenderTexture(atlasWidth, atlasHeight, 0, PixelFormat.Rgba8);
        page.Name = $"DynamicAtlas {atlasWidth:G} -- {atlasHeight:G}";
        page.Discard();
        AtlasPainter.Clear(page);
        pages.Add(page);
        materials.Add(new Material(Shader.Find("UI/Default")!) { MainTexture = page });
        packers.Add(new RectanglePacker(atlasWidth, atlasHeight, Padding));
    }

    /// <summary>Converts a texel rectangle to UVs: exact for drawing into the page (drawFlag), else inset by half a texel for sampling.</summary>
    public Rect GetRect(IntegerRectangle rectangle, bool drawFlag)
    {
        ArgumentNullException.ThrowIfNull(rectangle);
        float u = 1f / atlasWidth, v = 1f / atlasHeight;
        return drawFlag
            ? new Rect(rectangle.x * u, rectangle.y * v, rectangle.width * u, rectangle.height * v)
            : new Rect((rectangle.x + 0.5f) * u, (rectangle.y + 0.5f) * v, (rectangle.width - 1) * u, (rectangle.height - 1) * v);
    }

    /// <summary>Draws a texture into a region of a page, given in UV coordinates.</summary>
    public void BlitTexture(Rect uv, int index, Texture srcTex, bool isGray) => AtlasPainter.Draw(srcTex, pages[index], uv, isGray);

    internal static string KeyOf(string path, bool isGray) => isGray ? "#" + path : path;

    private static void Answer(OnCallBackMetRect? callback, Material? material, Rect uv) =>
        Callbacks.Run(callback, (material, uv), static (callback, result) => callback(result.material, result.uv));

    private GetImageData Add(string path, bool isGray)
    {
        GetImageData image = DynamicAtlasManager.GetInstance().AllocateGetImageData();
        image.key = KeyOf(path, isGray);
        image.url = path;
        image.isGray = isGray;
        image.Loaded = request => Pack(image, request);
        images.Add(image.key, image);
        return image;
    }

    /// <summary>Reuses the image's rectangle if it is still on a page from an earlier use, which saves loading and drawing it.</summary>
    private bool TryReuseRectangle(GetImageData image)
    {
        for (int page = 0; page < packers.Count; page++)
        {
            if (!packers[page].GetRectangleMap().TryGetValue(image.key, out IntegerRectangle? rectangle))
                continue;
            AssignRectangle(image, rectangle, page);
            return true;
        }

        return false;
    }

    private static void Load(GetImageData image, bool synchronously)
    {
        // The previous load may have failed.
        DropLoad(image);
        image.Load = synchronously
            ? AssetsManager.LoadAssetSync(image.url, ResourceType.Texture, image.Loaded)
            : AssetsManager.LoadAssetAsync(image.url, ResourceType.Texture, image.Loaded);
    }

    private static void DropLoad(GetImageData image)
    {
        image.Load?.RemoveCompleteCallBack(image.Loaded);
        image.Load?.Release();
        image.Load = null;
    }

    private void Pack(GetImageData image, AssetRequest request)
    {
        if (image.texIndex >= 0)
            return;
        if (request.isError)
        {
            image.Notify(null, default);
            return;
        }

        if (request.GetAsset<Texture>() is not { } texture)
        {
            Log.Error($"load texture fail   url : {image.url}   asset : {request.asset}  error : {request.error}  statu : {request.loadState}");
            return;
        }

        if (Allocate(texture.Width, texture.Height, image.key, out int page) is { } rectangle)
        {
            BlitTexture(GetRect(rectangle, drawFlag: true), page, texture, image.isGray);
            AssignRectangle(image, rectangle, page);
            return;
        }

        Log.Error("can't get rectangle !!!!!!!!!");
        DropLoad(image);
        image.Notify(null, default);
    }

    private void AssignRectangle(GetImageData image, IntegerRectangle rectangle, int page)
    {
        (rectangle.isUsed, rectangle.index) = (true, page);
        image.rectangle = rectangle;
        image.texIndex = page;
        image.rect = GetRect(rectangle, drawFlag: false);
        image.Notify(materials[page], image.rect);
    }

    /// <summary>Allocates a rectangle: in free space, else by repacking a page with unused images, else on a new page. Null if too large.</summary>
    private IntegerRectangle? Allocate(int width, int height, string key, out int page)
    {
        page = 0;
        if (width > atlasWidth || height > atlasHeight)
            return null;
        for (; page < packers.Count; page++)
        {
            if (packers[page].getRectangle(width, height, key) is { } rectangle)
                return rectangle;
        }

        for (page = 0; page < packers.Count; page++)
        {
            if (!packers[page].HasNoUsedRectangle())
                continue;
            Repack(page);
            if (packers[page].getRectangle(width, height, key) is { } rectangle)
                return rectangle;
        }

        CreateNewAtlas();
        page = packers.Count - 1;
        return packers[page].getRectangle(width, height, key);
    }

    /// <summary>Evicts all images from a page. Those still in use are packed again in a later frame.</summary>
    private void Repack(int page)
    {
        packers[page].reset(atlasWidth, atlasHeight, Padding);
        foreach (GetImageData image in images.Values.Where(image => image.texIndex == page).ToArray())
        {
            (image.rectangle, image.texIndex) = (null, -1);
            image.Notify(null, default);
            Load(image, synchronously: false);
        }
    }
}
