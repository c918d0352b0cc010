using BrennAsset;
using Engine.Application;
using Engine.Graphics;
using Engine.Text;
using QUON.Resource;
using varn;

namespace Outpost;

/// <summary>What the resource system holds at the moment, and pictures that it fetches when somebody wants to see them.</summary>
public sealed class ResourcePanel : Panel
{
    private const float LookEvery = 0.25f;

    private static readonly (string Title, string Name)[] postcards =
        [("The high pass", "postcards/pass"), ("Peaks at dawn", "postcards/peaks"), ("Moonlit valley", "postcards/lake")];

    private readonly List<AssetRequest> shown = [];
    private Label? summary, list, news;
    private Cover? picture;
    private float nextLook;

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
        if (Time.UnscaledNow < nextLook)
            return;
        nextLook = Time.UnscaledNow + LookEvery;
        VarnSystemImpl system = ResourceCore.GetInstance().MainPackage.GetAssetSystemImpl()!;
        summary!.Text = $"{system.AssetRequests.Count} assets from {system.BundleRequests.Count} bundles, "
            + $"{CacheSystem.GetCachedFilesCount(BrennAssetDefine.MainPackageName)} files in the cache";
        list!.Text = string.Join('\n', system.AssetRequests.Values.OrderBy(request => request.resKey)
            .Select(request => $"{request.resKey}   {Look.In(Look.QuietText, $"held {request.refCount}×")}"));
    }

    protected override void OnDestroyed() => Release();

    private void Show(string name)
    {
        var start = DateTime.UtcNow;
        news!.Text = "On its way…";
        AssetRequest? request = AssetsManager.LoadAssetAsync(name, ResourceType.Texture, loaded =>
        {
            if (this == null)
                return;
            picture!.Texture = loaded.asset as Texture;
            picture.Color = picture.Texture == null ? Look.Well : Color.White;
            news.Text = loaded.isError ? loaded.error! : $"{loaded.mainBundle.Bundle.FileSize / 1024} KB, here after {(DateTime.UtcNow - start).TotalMilliseconds:0} ms";
        });
        if (request != null)
            shown.Add(request);
    }

    /// <summary>The files can go once nothing holds them any more, which is a few frames later.</summary>
    private async void Forget()
    {
        picture!.Texture = null;
        picture.Color = Look.Well;
        Release();
        await Await.Seconds(0.2f);
        ResourcePackage package = ResourceCore.GetInstance().MainPackage;
        foreach (var (_, name) in postcards)
        {
            PackageBundle bundle = package.GetManifest()!.GetMainPackageBundle(package.GetAssetInfo(name, ResourceType.Texture).AssetPath);
            CacheSystem.DiscardFile(bundle.PackageName, bundle.FileHash);
        }

        if (this != null)
            news!.Text = "Deleted. The next look fetches them again.";
    }

    private void Release()
    {
        foreach (AssetRequest request in shown)
            request.Release();
        shown.Clear();
    }
}
