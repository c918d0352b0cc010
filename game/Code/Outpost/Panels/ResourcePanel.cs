/*
 * Shows which assets and bundles are loaded, and loads postcards on demand to demonstrate
 * downloads. Show starts a request and OnLoaded puts its texture on screen, while OnFrame
 * refreshes the lists and reports a slow server. The field awaited is the one request whose answer
 * still matters; the list shown holds the requests to be given back. Release clears both, for
 * Forget and when the panel is destroyed.
 */
using BrennAsset;
using Engine.Application;
using Engine.Graphics;
using Engine.Text;
using QUON.Resource;
using varn;

namespace Outpost;

/// <summary>Lists the loaded assets, and shows images that are downloaded on demand.</summary>
public sealed class ResourcePanel : Panel
{
    private const float LookEvery = 0.25f;
    private const float SlowAfterSeconds = 3;

    private static readonly (string Title, string Name)[] postcards =
        [("The high pass", "postcards/pass"), ("Peaks at dawn", "postcards/peaks"), ("Moonlit valley", "postcards/lake")];

    /// <summary>
    /// One entry for each accepted request, not for each postcard: choosing the same one twice adds
    /// two entries, and both are released.
    /// </summary>
    private readonly List<AssetRequest> shown = [];
    private Label? summary, list, news;
    private Cover? picture;
    private AssetRequest? awaited;
    private float nextLook, askedAt;

    public override void Build(Stack body)
    {
        Stack sides = body.Sides().Growing();
        Stack loaded = sides.Card("In use").Growing();
        summary = loaded.Text("", Look.SmallSize, Look.QuietText);
        list = loaded.Scroll().Text("", Look.SmallSize, anchor: TextAnchor.UpperLeft);

        Stack demand = sides.Card("On demand").Growing();
        picture = demand.Fill<Cover>("Postcard").Growing();
        picture.Color = Look.Well;
        news = demand.Text("Choose a postcard: what is not on this machine is downloaded.", Look.SmallSize, Look.QuietText);
        Stack choices = demand.Row();
        foreach (var (title, name) in postcards)
            choices.Button(title, () => Show(name)).Growing();
        demand.Button("Delete them from this machine", Forget, Look.Red);
    }

    protected override void OnFrame()
    {
        // The lists are rebuilt four times a second rather than in each frame. The unscaled clock
        // keeps this going when game time is slowed or paused.
        if (Time.UnscaledNow < nextLook)
            return;
        nextLook = Time.UnscaledNow + LookEvery;
        // A download is retried without end, so no callback reports a lost server.
        if (awaited != null && Time.Real - askedAt > SlowAfterSeconds)
            news!.Text = "The server doesn't answer. The postcard will appear when it does.";
        VarnSystemImpl system = ResourceCore.GetInstance().MainPackage.GetAssetSystemImpl()!;
        summary!.Text = $"{system.AssetRequests.Count} assets from {system.BundleRequests.Count} bundles, "
            + $"{CacheSystem.GetCachedFilesCount(BrennAssetDefine.MainPackageName)} files in the cache";
        list!.Text = string.Join('\n', system.AssetRequests.Values.OrderBy(request => request.resKey)
            .Select(request => $"{request.resKey}   {Look.In(Look.QuietText, $"held {request.refCount}×")}"));
    }

    protected override void OnDestroyed() => Release();

    private void Show(string name)
    {
        // Without this, a slow earlier postcard could arrive after a later choice and replace it.
        // The earlier request stays in the list, so it is still released.
        awaited?.RemoveCompleteCallBack(OnLoaded);
        awaited = AssetsManager.LoadAssetAsync(name, ResourceType.Texture, OnLoaded);
        askedAt = Time.Real;
        SetPicture(null, awaited != null ? "On its way…" : "This version of the game has no such postcard.");
        if (awaited != null)
            shown.Add(awaited);
    }

    /// <summary>
    /// Clearing awaited first ends the warning about a slow server. The size is cut to whole KB, so
    /// 2000 bytes read as 1 KB, and a wait of 0.25 s reads as 250 ms.
    /// </summary>
    private void OnLoaded(AssetRequest request)
    {
        awaited = null;
        SetPicture(request.GetAsset<Texture>(), request.isError
            ? "This postcard can't be opened."
            : $"{request.mainBundle.Bundle.FileSize / 1024} KB, here after {(Time.Real - askedAt) * 1000:0} ms");
    }

    private void SetPicture(Texture? texture, string text)
    {
        picture!.Texture = texture;
        // White leaves the colours of the texture unchanged; without a texture the area gets the
        // background colour.
        picture.Color = texture == null ? Look.Well : Color.White;
        news!.Text = text;
    }

    private void Forget()
    {
        // The picture goes first, so that nothing on screen uses a texture that is about to be
        // released. The references follow, and only then are the files discarded.
        SetPicture(null, "Deleted. The next look fetches them again.");
        Release();
        ResourcePackage package = ResourceCore.GetInstance().MainPackage;
        foreach (var (_, name) in postcards)
        {
            // The cache knows files by package and hash, so each name is resolved to its asset
            // path, then to the bundle that contains it.
            PackageBundle bundle = package.GetManifest()!.GetMainPackageBundle(package.GetAssetInfo(name, ResourceType.Texture).AssetPath);
            CacheSystem.DiscardFile(bundle.PackageName, bundle.FileHash);
        }
    }

    /// <summary>
    /// Can be called repeatedly: a second call finds no awaited request and an empty list, so
    /// destroying the panel after Forget releases nothing twice. Removing the callback keeps a late
    /// answer from reaching a closed panel.
    /// </summary>
    private void Release()
    {
        awaited?.RemoveCompleteCallBack(OnLoaded);
        awaited = null;
        foreach (AssetRequest request in shown)
            request.Release();
        shown.Clear();
    }
}
