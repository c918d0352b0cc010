using System.IO.Compression;
using BrennAsset;
using Client.Tests.Network;
using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
using Engine.Tests.Web;
using Engine.Ui;
using QUON.Common;
using Services.Files;

namespace Client.Tests.Ui;

public sealed class NetImageTests
{
    [Fact]
    public void An_image_is_downloaded_once_and_shared()
    {
        using var online = new Online();
        string url = Serve(online, "red");
        var got = new List<Texture?>();
        NetImageDownloader.TextureCallBack first = got.Add, second = tex => got.Add(tex);
        NetImageDownloaderManager images = NetImageDownloaderManager.instance;
        images.LoadTexture(url, _ => throw new InvalidOperationException("not now"));
        images.LoadTexture(url, first);
        images.LoadTexture(url, second);
        online.Until(() => got.Count == 2);
        images.LoadTexture(url, first);
        Assert.Equal(3, got.Count);
        Assert.All(got, tex => Assert.Same(got[0], tex));
        Assert.Equal(new Color32(255, 0, 0, 255), got[0]!.Read()[0]);
        Assert.Single(online.Services.Files.Traffic.Calls);
        Assert.Single(online.WarningsAndErrors);
    }

    [Fact]
    public void The_images_of_a_long_list_are_downloaded_a_few_at_a_time()
    {
        using var online = new Online();
        string[] rows = [.. Enumerable.Range(0, 40).Select(i => Serve(online, "row" + i))];
        int arrived = 0;
        NetImageDownloader.TextureCallBack callBack = _ => arrived++;
        foreach (string url in rows)
            NetImageDownloaderManager.instance.LoadTexture(url, callBack);
        // The list has scrolled past a row whose turn hasn't come.
        NetImageDownloaderManager.instance.UnLoadTexture(rows[16], callBack);
        online.Until(() => arrived == 39);
        Assert.Equal(39, online.Services.Files.Traffic.Calls.Count);
    }

    [Fact]
    public void An_unused_texture_is_destroyed_and_reloaded_from_the_disk_cache()
    {
        using var online = new Online();
        string url = Serve(online, "red");
        var got = new List<Texture?>();
        NetImageDownloader.TextureCallBack callBack = got.Add;
        NetImageDownloaderManager images = NetImageDownloaderManager.instance;
        images.LoadTexture(url, callBack);
        online.Until(() => got.Count == 1);
        online.Host.Step(6);
        Assert.True(got[0] != null);
        images.UnLoadTexture(url, callBack);
        online.Host.Step(6, frames: 2);
        Assert.True(got[0] == null);
        Assert.Empty(images.GetLoaderMap());

        images.LoadTexture(url, callBack);
        online.Until(() => got.Count == 2);
        Assert.Single(online.Services.Files.Traffic.Calls);
        Assert.True(File.Exists($"{PathHelper.GetPersistentRootPath()}/cacheTexture/{HashUtility.StringMD5(url)}"));
    }

    [Fact]
    public void A_failed_download_is_retried_three_times()
    {
        using var online = new Online();
        var got = new List<Texture?>();
        string url = online.Services.Address + FileService.PathOf("red");
        NetImageDownloaderManager images = NetImageDownloaderManager.instance;
        var image = new SceneObject("Image", new SceneObject("Canvas").Add<Canvas>().Transform).Add<UINetTexture>();
        image.SetUrl(url);
        images.LoadTexture(url, got.Add);
        NetImageDownloader entry = images.GetLoaderMap()[url];
        online.Until(() => entry is { tryCounter: 0, status: EAssetDataStatus.Fail });
        online.Host.Step(1, frames: 5);
        Assert.Equal(4, online.Services.Files.Traffic.Calls.Count);
        Assert.Empty(got);

        // What the game shows instead stays until the image arrives, also when its list is refreshed or opened again.
        image.Texture = new(4, 2);
        image.SetUrl(url);
        online.Step();
        Assert.NotNull(image.Texture);

        Serve(online, "red");
        image.SceneObject.Active = false;
        image.SceneObject.Active = true;
        Assert.NotNull(image.Texture);
        Assert.Equal(NetImageDownloader.MAX_TRY_COUNTER, entry.tryCounter);
        images.LoadTexture(url, got.Add);
        Assert.Equal([null, null], got);
        images.LoadTexture(url, got.Add);
        online.Until(() => entry.status == EAssetDataStatus.Success);
        Assert.Equal(3, got.Count);
        online.Step();
        Assert.Same(entry.texture, image.Texture);
    }

    [Theory]
    [InlineData("file://host/share/a.png")]
    [InlineData(@"FILE://\\host\share\a.png")]
    [InlineData(@"\\host\share\a.png")]
    [InlineData(@"\??\UNC\host\share\a.png")]
    public void Network_shares_are_refused_and_local_files_are_not(string share)
    {
        using var online = new Online();
        string file = Folders.Temporary + "/a.png";
        File.WriteAllBytes(file, new Texture(4, 2).ToPng());
        var got = new List<Texture?>();
        foreach (string url in (string[])[share, file, "file://" + file, "file:///" + file])
            NetImageDownloaderManager.instance.LoadTexture(url, got.Add);
        online.Until(() => got.Count == 3);
        online.Host.Step(1, frames: 3);
        Assert.Equal(["Images are not loaded from network shares," + share], online.WarningsAndErrors);
    }

    [Fact]
    public void A_corrupt_cache_file_is_downloaded_again()
    {
        using var online = new Online();
        string url = Serve(online, "red"), file = $"{PathHelper.GetPersistentRootPath()}/cacheTexture/{HashUtility.StringMD5(url)}";
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, "not an image");
        Texture? got = null;
        NetImageDownloaderManager.instance.LoadTexture(url, tex => got = tex);
        online.Until(() => got != null);
        Assert.Single(online.Services.Files.Traffic.Calls);
    }

    [Fact]
    public void An_oversized_image_is_refused_once_and_not_cached()
    {
        using var online = new Online();
        string url = Serve(online, "huge");
        online.Services.Files.Files["huge"] = new Texture(3000, 3000).ToPng();
        NetImageDownloaderManager.instance.LoadTexture(url);
        online.Until(() => NetImageDownloaderManager.instance.GetLoaderMap()[url].status == EAssetDataStatus.Fail);
        online.Host.Step(1, frames: 3);
        Assert.Equal(EAssetDataStatus.Fail, NetImageDownloaderManager.instance.GetLoaderMap()[url].status);
        Assert.StartsWith($"{url} can't be read: The image of 3000 × 3000 is too large", Assert.Single(online.WarningsAndErrors));
        Assert.Empty(Directory.GetFiles($"{PathHelper.GetPersistentRootPath()}/cacheTexture"));
    }

    [Fact]
    public void UINetTexture_holds_a_reference_only_to_its_current_url()
    {
        using var online = new Online();
        string red = Serve(online, "red"), other = Serve(online, "other");
        var canvas = new SceneObject("Canvas").Add<Canvas>();
        var image = new SceneObject("Image", canvas.Transform).Add<UINetTexture>();
        image.SetUrl(red);
        image.SetUrl(red);
        Dictionary<string, NetImageDownloader> entries = NetImageDownloaderManager.instance.GetLoaderMap();
        Assert.Equal(1, entries[red].GetRef());
        online.Until(() => image.Texture != null);
        Assert.Equal(new Vector2(4, 2), new Vector2(image.Rectangle.Rect.Width, image.Rectangle.Rect.Height));

        Texture? before = image.Texture;
        image.SetUrl(other);
        Assert.Same(before, image.Texture);
        Assert.Equal((0, 1), (entries[red].GetRef(), entries[other].GetRef()));
        online.Until(() => image.Texture != before);

        EngineObject.DestroyNow(image.SceneObject);
        Assert.Equal(0, entries[other].GetRef());
    }

    [Fact]
    public void An_image_that_is_destroyed_before_it_was_shown_releases_its_picture()
    {
        using var online = new Online();
        var canvas = new SceneObject("Canvas").Add<Canvas>();
        var cell = new SceneObject("Cell", canvas.Transform) { Active = false };
        cell.Add<UINetTexture>().SetUrl(online.Services.Address + FileService.PathOf("picture"));

        EngineObject.DestroyNow(cell);
        online.Host.Step();

        Assert.DoesNotContain(NetImageDownloaderManager.instance.GetLoaderMap().Values, picture => picture.GetRef() > 0);
    }

    [Theory]
    [InlineData("a server")]
    [InlineData("a file")]
    public void A_picture_far_longer_than_any_picture_needs_is_refused(string source)
    {
        const int tooLong = 100 << 20;
        using var online = new Online();
        string file = Folders.Temporary + "/picture";
        using (FileStream content = File.Create(file))
        {
            content.Write(new Texture(4, 2).ToPng());
            content.SetLength(tooLong);
        }

        using var server = new SmallServer(_ => SmallServer.Reply("200 OK\r\nContent-Encoding: gzip", Pack(file)));
        string url = source == "a file" ? file : server.Address;
        NetImageDownloaderManager images = NetImageDownloaderManager.instance;
        images.LoadTexture(url);
        NetImageDownloader picture = images.GetLoaderMap()[url];

        online.Until(() => picture.status == EAssetDataStatus.Success || picture is { status: EAssetDataStatus.Fail, tryCounter: 0 });

        Assert.Equal(EAssetDataStatus.Fail, picture.status);
        Assert.Empty(Directory.GetFiles($"{PathHelper.GetPersistentRootPath()}/cacheTexture"));
    }

    private static byte[] Pack(string file)
    {
        using var packed = new MemoryStream();
        using (var gzip = new GZipStream(packed, CompressionLevel.Fastest))
        using (FileStream content = File.OpenRead(file))
            content.CopyTo(gzip);
        return packed.ToArray();
    }

    private static string Serve(Online online, string name)
    {
        var texture = new Texture(4, 2);
        texture.Write([.. Enumerable.Repeat(new Color32(255, 0, 0, 255), 8)]);
        online.Services.Files.Files[name] = texture.ToPng();
        return online.Services.Address + FileService.PathOf(name);
    }
}
