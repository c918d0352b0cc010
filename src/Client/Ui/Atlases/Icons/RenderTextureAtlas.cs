using Engine.Application;
using Engine.Graphics;
using QUON.Resource;
using varn;

namespace QUON.Common.IconAtlas;

/// <summary>A grid of equally sized, reference-counted icons in one render target. An unused icon keeps its cell until another needs it.</summary>
public class RenderTextureAtlas : IDisposable
{
    public const string icon_render_shader_name = "RenderTexture/IconRender";
    public const string material_shader_name = "UI/Unlit/Transparent";

    private readonly int width, height, iconWidth, iconHeight, padding;
    private readonly CustomLoaderDelegate? loader;
    private readonly TargetTexture texture;
    private readonly Dictionary<string, IconUsageData> used = [], unused = [];
    private readonly Stack<IconUsageData> blank = [];
    private Material? material;
    // The position of the next cell that was never allocated.
    private int x, y;
    private bool isFull;
    private int unloadsBefore = VarnSystemImpl.ForcedUnloads;

    public RenderTextureAtlas(int atlasWidth, int atlasHeight, PixelFormat format, int iconWidth, int iconHeight, int padding, CustomLoaderDelegate? loader)
    {
        width = atlasWidth;
        height = atlasHeight;
        this.iconWidth = iconWidth;
        this.iconHeight = iconHeight;
        this.padding = padding;
        this.loader = loader;
        texture = CommonUtils.CreateDynamicAtlasRenderTexture(width, height, 0, format);
        texture.Name = "RenderTextureAtlas";
        AtlasPainter.Clear(texture);
        x = y = padding;
        AtlasChecker.instance.Register(this);
    }

    /// <summary>Rents an icon's texture from the asset pool and passes its request to the callback. The atlas recycles the texture.</summary>
    public delegate void CustomLoaderDelegate(string path, AssetResData.AssetCallBack callback);

    /// <summary>
    /// Retains an icon and returns its material and UVs immediately; the cell is blank until the texture has loaded.
    /// Returns false if the path is empty or the atlas is full; otherwise balance the call with <see cref="ReleaseIcon"/>.
    /// </summary>
    /// <remarks><paramref name="matKey"/> is ignored: all icons share one material, which the atlas owns.</remarks>
    public bool GetIcon(string? path, string? matKey, bool isGray, out Material? mat, out Rect uv)
    {
        (mat, uv) = (null, default);
        if (string.IsNullOrEmpty(path))
            return false;
        string key = isGray ? "#" + path : path;
        if (!used.TryGetValue(key, out IconUsageData? icon))
        {
            if (unused.Remove(key, out icon))
            {
                icon.RefCount = 0;
            }
            else if (!TryAllocateCell(out icon))
            {
                return false;
            }
            else
            {
                icon.Path = path;
                icon.Key = key;
                icon.IsGray = isGray;
                icon.IsDrawn = false;
                icon.RefCount = 0;
            }

            used.Add(key, icon);
        }

        bool isNew = icon.RefCount++ == 0;
        (mat, uv) = (GetDefaultMaterial(), icon.Uv);
        if (isNew && !icon.IsDrawn)
        {
            AtlasPainter.Clear(texture, icon.Uv);
            Load(icon);
        }

        return true;
    }

    /// <summary>Releases one reference to an icon; returns false if it wasn't retained.</summary>
    public bool ReleaseIcon(string? path, bool isGray)
    {
        if (string.IsNullOrEmpty(path) || !used.TryGetValue(isGray ? "#" + path : path, out IconUsageData? icon))
            return false;
        if (--icon.RefCount == 0)
        {
            used.Remove(icon.Key);
            unused.Add(icon.Key, icon);
        }

        return true;
    }

    public Material? GetDefaultMaterial()
    {
        if (material == null && Shader.Find(material_shader_name) is { } shader)
            material = new Material(shader) { MainTexture = texture };
        return material;
    }

    public void OnUpdate() => CheckRenderTexture();

    /// <summary>Reloads and redraws the icons in use if the render target has lost its contents, or if an update may have changed them.</summary>
    public void CheckRenderTexture()
    {
        if (texture == null || texture.IsCreated && unloadsBefore == VarnSystemImpl.ForcedUnloads)
            return;
        unloadsBefore = VarnSystemImpl.ForcedUnloads;
        texture.Create();
        texture.Discard();
        AtlasPainter.Clear(texture);
        foreach (IconUsageData icon in unused.Values)
            blank.Push(icon);
        unused.Clear();
        foreach (IconUsageData icon in used.Values.ToArray())
        {
            icon.IsDrawn = false;
            Load(icon);
        }
    }

    public void Dispose()
    {
        Engine.Scene.EngineObject.Destroy(texture);
        Engine.Scene.EngineObject.Destroy(material);
        used.Clear();
        unused.Clear();
        blank.Clear();
        if (AtlasChecker.CheckInstance())
            AtlasChecker.instance.Unregister(this);
    }

    /// <summary>Allocates a cell: a blank one, else one never used, else that of an unused icon.</summary>
    private bool TryAllocateCell([NotNullWhen(true)] out IconUsageData? icon)
    {
        if (blank.TryPop(out icon))
            return true;
        if (!isFull)
        {
            icon = new IconUsageData(new Rect((float)x / width, (float)y / height, (float)iconWidth / width, (float)iconHeight / height));
            StepToNextCell();
            return true;
        }

        foreach (IconUsageData released in unused.Values)
        {
            icon = released;
            return unused.Remove(released.Key);
        }

        return false;
    }

    private void StepToNextCell()
    {
        x += iconWidth + padding;
        if (x + iconWidth + padding <= width)
            return;
        x = padding;
        y += iconHeight + padding;
        isFull = y + iconHeight + padding > height;
    }

    private void Load(IconUsageData icon)
    {
        string key = icon.Key;
        AssetResData.AssetCallBack drawn = (resName, request) =>
        {
            Draw(key, request?.GetAsset<Texture>());
            AssetResPoolManager.Instance.RecycleAsset(ResourceType.Texture, resName);
        };
        Callbacks.Run(loader, (icon.Path, drawn), static (load, icon) => load(icon.Path, icon.drawn));
    }

    /// <summary>Draws a loaded icon into its cell, unless the cell was reassigned during the load.</summary>
    private void Draw(string key, Texture? source)
    {
        if (source == null || texture == null || !used.TryGetValue(key, out IconUsageData? icon) && !unused.TryGetValue(key, out icon) || icon.IsDrawn)
            return;
        AtlasPainter.Draw(source, texture, icon.Uv, icon.IsGray);
        icon.IsDrawn = true;
    }

    /// <summary>A cell and the icon that occupies it.</summary>
    private sealed class IconUsageData(Rect uv)
    {
        public Rect Uv { get; } = uv;

        public string Path { get; set; } = "";

        /// <summary>The path, prefixed with "#" for the gray copy.</summary>
        public string Key { get; set; } = "";

        public bool IsGray { get; set; }

        public bool IsDrawn { get; set; }

        public int RefCount { get; set; }
    }
}
