using Engine.Graphics;
using Engine.Scene;
using QUON.Common;
using QUON.Resource;
using varn;

/// <summary>
/// The sprite atlas that an image rents from the asset pool. When it changes, the former one stays rented until the next has loaded, since its sprite is
/// still on screen.
/// </summary>
/// <param name="show">Shows the chosen sprite of <see cref="Sheet"/>, or none without a sheet.</param>
internal sealed class RentedAtlas(Action show)
{
    private string? current, former;
    private SpriteSheet? sheet;

    /// <summary>Null while the atlas is loading, and if that has failed.</summary>
    public SpriteSheet? Sheet => sheet.OrNull();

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
        if (string.IsNullOrEmpty(name))
        {
            Release();
            show();
        }
        else if (current != name && mayRent)
        {
            Rent(name);
        }
        else if (Sheet != null)
        {
            show();
        }
    }

    public void Release()
    {
        GiveBack(ref current);
        GiveBack(ref former);
        sheet = null;
    }

    private void Rent(string name)
    {
        if (Sheet == null)
            GiveBack(ref current);
        (current, former, sheet) = (name, current ?? former, null);
        AssetResPoolManager.Instance.RentAsset(ResourceType.UIAtlas, name, OnLoaded);
    }

    private void GiveBack(ref string? name)
    {
        if (name != null)
            AssetResPoolManager.Instance.RecycleAsset(ResourceType.UIAtlas, name, OnLoaded);
        name = null;
    }

    private void OnLoaded(string name, AssetRequest? request)
    {
        sheet = request?.GetAsset<SpriteSheet>();
        // If the authored atlas can't be loaded, the authored sprite stays.
        if (Sheet != null || former != null)
            show();
        GiveBack(ref former);
    }
}
