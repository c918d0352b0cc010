using Engine.Application;
using Engine.Graphics;

namespace QUON.Common;

/// <summary>
/// Packs images that are loaded at run time into large pages, so that the widgets on one page can share a draw call.
/// Images are reference counted; an unused one stays on its page until the space is needed.
/// </summary>
public class DynamicAtlas
{
    private const int Padding = 1;

    private readonly Dictionary<string, GetImageData> pictures = [];
    private readonly Dictionary<string, TextureLoad> loads = [];
    private readonly List<TargetTexture> pages = [];
    private readonly List<Material> materials = [];
    private readonly List<RectanglePacker> packers = [];

    public DynamicAtlas(DynamicAtlasGroup group)
    {
        atlasWidth = atlasHeight = (int)group;
        CreateNewAtlas();
    }

    public int atlasWidth { get; }

    public int atlasHeight { get; }

    public List<TargetTexture> renderTexList => pages;

    /// <summary>The requested images by path; the key of a gray copy starts with "#".</summary>
    public Dictionary<string, GetImageData> GetGetter() => pictures;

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
            callback?.Invoke(null, default);
            return;
        }

        if (!pictures.TryGetValue(KeyOf(path, isGray), out GetImageData? picture))
        {
            picture = Add(path, isGray);
            picture.Waiting = callback;
        }
        else
        {
            picture.Retain();
            if (callback == null)
                return;
            if (picture.texIndex >= 0)
            {
                picture.Answered += callback;
                callback(materials[picture.texIndex], picture.rect);
                return;
            }

            picture.Waiting += callback;
            if (picture.Load is { IsRunning: true })
                return;
            // The previous load failed. Retry, and also notify the callbacks that received the failure.
            DropLoad(picture);
            picture.Waiting = picture.Answered + picture.Waiting;
            picture.Answered = null;
        }

        if (TakeFormerPlace(picture) || !StartLoad(picture, isSyn))
            return;
        if (picture.Load is { IsRunning: false, IsLoaded: true } load)
            Place(picture, load);
    }

    /// <summary>Releases one reference to an image and unsubscribes the callback that was passed to <see cref="SetTexture"/>.</summary>
    public void RemoveImage(string? path, bool isGray, OnCallBackMetRect? callBack)
    {
        if (string.IsNullOrEmpty(path) || !pictures.TryGetValue(KeyOf(path, isGray), out GetImageData? picture))
            return;
        picture.Waiting -= callBack;
        picture.Answered -= callBack;
        picture.Release();
        if (!picture.IsUnused())
            return;
        pictures.Remove(picture.key);
        DropLoad(picture);
        DynamicAtlasManager.GetInstance().ReleaseGetImageData(picture);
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

    private GetImageData Add(string path, bool isGray)
    {
        GetImageData picture = DynamicAtlasManager.GetInstance().AllocateGetImageData();
        (picture.key, picture.url, picture.isGray) = (KeyOf(path, isGray), path, isGray);
        picture.Retain();
        pictures.Add(picture.key, picture);
        return picture;
    }

    /// <summary>Reuses the image's rectangle if it is still on a page from an earlier use, which saves loading and drawing it.</summary>
    private bool TakeFormerPlace(GetImageData picture)
    {
        for (int page = 0; page < packers.Count; page++)
        {
            if (!packers[page].GetRectangleMap().TryGetValue(picture.key, out IntegerRectangle? rectangle))
                continue;
            if (loads.TryGetValue(picture.url, out TextureLoad? load) && load.IsLoaded)
                Hold(picture, load);
            Settle(picture, rectangle, page);
            return true;
        }

        return false;
    }

    /// <summary>Starts loading the texture, or joins the load of the gray or colour copy; returns false if it fails immediately.</summary>
    private bool StartLoad(GetImageData picture, bool synchronously)
    {
        if (loads.TryGetValue(picture.url, out TextureLoad? load) && (load.IsRunning || load.IsLoaded))
        {
            Hold(picture, load);
            return true;
        }

        loads[picture.url] = load = new TextureLoad(picture.url, OnLoaded);
        Hold(picture, load);
        if (load.Start(synchronously))
            return true;
        Fail(picture);
        return false;
    }

    private static void Hold(GetImageData picture, TextureLoad load)
    {
        load.Retain();
        picture.Load = load;
    }

    private void DropLoad(GetImageData picture)
    {
        TextureLoad? load = picture.Load;
        picture.Load = null;
        if (load != null && load.Release() && loads.GetValueOrDefault(load.Path) == load)
            loads.Remove(load.Path);
    }

    private void OnLoaded(TextureLoad load)
    {
        if (pictures.TryGetValue(load.Path, out GetImageData? picture))
            Place(picture, load);
        if (pictures.TryGetValue(KeyOf(load.Path, true), out picture))
            Place(picture, load);
    }

    private void Place(GetImageData picture, TextureLoad load)
    {
        if (picture.texIndex >= 0 || picture.Load != load || load.Request is not { } request)
            return;
        if (request.isError)
        {
            Fail(picture);
            return;
        }

        if (request.GetAsset<Texture>() is not { } texture || texture == null)
        {
            Log.Error($"load texture fail   url : {picture.url}   asset : {request.asset}  error : {request.error}  statu : {request.loadState}");
            return;
        }

        if (FindRoom(texture.Width, texture.Height, picture.key, out int page) is not { } rectangle)
        {
            Log.Error("can't get rectangle !!!!!!!!!");
            Fail(picture);
            return;
        }

        BlitTexture(GetRect(rectangle, true), page, texture, picture.isGray);
        Settle(picture, rectangle, page);
    }

    private void Settle(GetImageData picture, IntegerRectangle rectangle, int page)
    {
        (rectangle.isUsed, rectangle.index) = (true, page);
        (picture.rectangle, picture.texIndex, picture.rect) = (rectangle, page, GetRect(rectangle, false));
        picture.Answer(materials[page], picture.rect);
    }

    private void Fail(GetImageData picture)
    {
        DropLoad(picture);
        picture.Answer(null, default);
    }

    /// <summary>Allocates a rectangle: in free space, else by repacking a page with unused images, else on a new page. Null if too large.</summary>
    private IntegerRectangle? FindRoom(int width, int height, string key, out int page)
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
            ClearUp(page);
            if (packers[page].getRectangle(width, height, key) is { } rectangle)
                return rectangle;
        }

        CreateNewAtlas();
        page = packers.Count - 1;
        return packers[page].getRectangle(width, height, key);
    }

    /// <summary>Evicts all images from a page. Those still in use are packed again in a later frame.</summary>
    private void ClearUp(int page)
    {
        packers[page].reset(atlasWidth, atlasHeight, Padding);
        GetImageData[] shown = pictures.Values.Where(picture => picture.texIndex == page).ToArray();
        foreach (GetImageData picture in shown)
            (picture.rectangle, picture.texIndex) = (null, -1);
        foreach (GetImageData picture in shown)
        {
            WaitAgain(picture);
            picture.Answer(null, default);
            // A callback may have released the image.
            if (pictures.GetValueOrDefault(picture.key) != picture || picture.texIndex >= 0)
                continue;
            WaitAgain(picture);
            if (picture.Load != null || StartLoad(picture, false))
                picture.Load?.TellAgain();
        }
    }

    private static void WaitAgain(GetImageData picture)
    {
        picture.Waiting += picture.Answered;
        picture.Answered = null;
    }
}
