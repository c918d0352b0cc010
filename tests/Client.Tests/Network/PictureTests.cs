using BrennAsset;
using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
using Engine.Ui;
using QUON.Common;
using Services.Files;

namespace Client.Tests.Network;

public sealed class PictureTests
{
    [Fact]
    public void A_picture_is_loaded_once_for_all_who_want_it()
    {
        using var online = new Online();
        string url = Serve(online, "red");
        var got = new List<Texture?>();
        NetImageDownloader.TextureCallBack first = got.Add, second = tex => got.Add(tex);
        NetImageDownloaderManager pictures = NetImageDownloaderManager.instance;
        pictures.LoadTexture(url, _ => throw new InvalidOperationException("not now"));
        pictures.LoadTexture(url, first);
        pictures.LoadTexture(url, second);
        online.Until(() => got.Count == 2);
        pictures.LoadTexture(url, first);
        Assert.Equal(3, got.Count);
        Assert.All(got, tex => Assert.Same(got[0], tex));
        Assert.Equal(new Color32(255, 0, 0, 255), got[0]!.Read()[0]);
        Assert.Single(online.Services.Files.Traffic.Calls);
        Assert.Single(online.Complaints);
    }

    [Fact]
    public void A_picture_without_users_goes_and_comes_back_from_its_file()
    {
        using var online = new Online();
        string url = Serve(online, "red");
        var got = new List<Texture?>();
        NetImageDownloader.TextureCallBack callBack = got.Add;
        NetImageDownloaderManager pictures = NetImageDownloaderManager.instance;
        pictures.LoadTexture(url, callBack);
        online.Until(() => got.Count == 1);
        online.Host.Step(6);
        Assert.True(got[0] != null);
        pictures.UnLoadTexture(url, callBack);
        online.Host.Step(6, frames: 2);
        Assert.True(got[0] == null);
        Assert.Empty(pictures.GetLoaderMap());

        pictures.LoadTexture(url, callBack);
        online.Until(() => got.Count == 2);
        Assert.Single(online.Services.Files.Traffic.Calls);
        Assert.True(File.Exists($"{PathHelper.GetPersistentRootPath()}/cacheTexture/{HashUtility.StringMD5(url)}"));
    }

    [Fact]
    public void A_failed_download_is_tried_three_times_more()
    {
        using var online = new Online();
        var got = new List<Texture?>();
        string url = online.Services.Address + FileService.PathOf("red");
        NetImageDownloaderManager pictures = NetImageDownloaderManager.instance;
        pictures.LoadTexture(url, got.Add);
        NetImageDownloader entry = pictures.GetLoaderMap()[url];
        online.Until(() => entry is { tryCounter: 0, status: EAssetDataStatus.Fail });
        online.Host.Step(1, frames: 5);
        Assert.Equal(4, online.Services.Files.Traffic.Calls.Count);
        Assert.Empty(got);

        Serve(online, "red");
        pictures.LoadTexture(url, got.Add);
        Assert.Equal([null, null], got);
        pictures.LoadTexture(url, got.Add);
        online.Until(() => entry.status == EAssetDataStatus.Success);
        Assert.Equal(3, got.Count);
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
        Assert.Equal(["Images are not loaded from network shares," + share], online.Complaints);
    }

    [Fact]
    public void A_damaged_file_is_loaded_anew()
    {
        using var online = new Online();
        string url = Serve(online, "red"), file = $"{PathHelper.GetPersistentRootPath()}/cacheTexture/{HashUtility.StringMD5(url)}";
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, "half a picture");
        Texture? got = null;
        NetImageDownloaderManager.instance.LoadTexture(url, tex => got = tex);
        online.Until(() => got != null);
        Assert.Single(online.Services.Files.Traffic.Calls);
    }

    [Fact]
    public void An_oversized_image_is_refused_and_not_cached()
    {
        using var online = new Online();
        string url = Serve(online, "huge");
        online.Services.Files.Files["huge"] = new Texture(3000, 3000).ToPng();
        NetImageDownloaderManager.instance.LoadTexture(url);
        online.Until(() => NetImageDownloaderManager.instance.GetLoaderMap()[url].status == EAssetDataStatus.Fail);
        Assert.Contains(online.Host.Entries, entry => entry.Text.StartsWith(url) && entry.Text.Contains("too large"));
        Assert.Empty(Directory.GetFiles($"{PathHelper.GetPersistentRootPath()}/cacheTexture"));
    }

    [Fact]
    public void An_image_shows_one_address_at_a_time()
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

    private static string Serve(Online online, string name)
    {
        var picture = new Texture(4, 2);
        picture.Write([.. Enumerable.Repeat(new Color32(255, 0, 0, 255), 8)]);
        online.Services.Files.Files[name] = picture.ToPng();
        return online.Services.Address + FileService.PathOf(name);
    }
}
