using Engine.Graphics;
using Engine.Scene;
using QUON.Common;
using QUON.Resource;
using varn;

/// <summary>
/// The sprite atlas that an image rents from the asset pool. When it changes, the previous one stays rented until the next has loaded, since its sprite is
/// still on screen.
/// </summary>
/// <param name="show">Shows the chosen sprite of <see cref="Sheet"/>, or none without a sheet.</param>
internal sealed class RentedAtlas(Action show)
{
    private Rental? current, previous;
    private bool isOutdated;

    /// <summary>Null while the atlas is loading, and if that has failed.</summary>
    public SpriteSheet? Sheet => current?.Sheet.OrNull();

    /// <summary>Rents the atlas that the image was authored with, or that was chosen before the image was created.</summary>
    public void Start(string? name)
    {
        if (current == null && !string.IsNullOrEmpty(name))
            Rent(name);
    }

    /// <summary>Shows a sprite of another atlas once that has loaded, or none if it has no name or can't be loaded.</summary>
    /// <param name="name">The atlas's name.</param>
    /// <param name="mayRent">False until the image has been created: before, it might never give the atlas back.</param>
    public void Change(string? name, bool mayRent)
    {
        if (current != null && current.Name == name)
        {
            if (Sheet != null)
                show();
        }
        else if (string.IsNullOrEmpty(name))
        {
            Release();
            show();
        }
        else
        {
            isOutdated = true;
            if (mayRent)
                Rent(name);
        }
    }

    public void Release()
    {
        current?.Release();
        previous?.Release();
        current = previous = null;
    }

    private void Rent(string name)
    {
        if (Sheet != null)
        {
            previous?.Release();
            previous = current;
        }
        else
        {
            current?.Release();
        }

        current = new Rental(this, name);
        current.Load();
    }

    private void OnLoaded()
    {
        // If an authored atlas can't be loaded, the authored sprite stays.
        if (Sheet != null || isOutdated)
            show();
        isOutdated = false;
        previous?.Release();
        previous = null;
    }

    private sealed class Rental(RentedAtlas owner, string name)
    {
        public string Name => name;

        public SpriteSheet? Sheet { get; private set; }

        public void Load() => AssetResPoolManager.Instance.RentAsset(ResourceType.UIAtlas, name, OnSpriteAtlasLoadComplete);

        public void Release() => AssetResPoolManager.Instance.RecycleAsset(ResourceType.UIAtlas, name, OnSpriteAtlasLoadComplete);

        private void OnSpriteAtlasLoadComplete(string key, AssetRequest? request)
        {
            Sheet = request?.GetAsset<SpriteSheet>();
            owner.OnLoaded();
        }
    }
}
