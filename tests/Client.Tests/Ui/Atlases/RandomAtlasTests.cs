using Engine.Application;
using Engine.Graphics;
using Engine.Hosting;
using QUON.Common;
using varn;

namespace Client.Tests.Ui.Atlases;

/// <summary>Requests and releases images at random, until pages are repacked all the time.</summary>
public sealed class RandomAtlasTests
{
    private const int Pictures = 9, Size = 120, Steps = 150;

    private readonly List<Request> requests = [];
    private Random random = null!;
    private DynamicAtlas atlas = null!;

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Each_holder_sees_its_own_picture_and_nothing_stays_behind(int seed)
    {
        random = new Random(seed);
        using var textures = new GameTextures();
        using (new HeadlessHost())
        {
            for (int i = 0; i < Pictures; i++)
            {
                var texture = new Texture(Size, Size);
                texture.Write([.. Enumerable.Repeat(ColorOf(i), Size * Size)]);
                textures.Packages.Add($"Main/Assets/BrennAssets/Texture/p{i}.png", texture.ToPng());
            }
        }

        using HeadlessHost host = textures.Start(drawing: true);
        atlas = new DynamicAtlas(DynamicAtlasGroup.Size_256);
        for (int i = 0; i < Steps; i++)
        {
            Call();
            if (random.Next(3) == 0)
                host.Step();
        }

        host.WaitUntil(() => requests.TrueForAll(request => request.Page != null));
        foreach (IGrouping<Texture?, Request> page in requests.GroupBy(request => request.Page))
        {
            Color32[] pixels = ((TargetTexture)page.Key!).Read();
            Assert.All(page, request => Assert.Equal(ColorOf(request.Picture), pixels[(int)(request.Center.Y * 256) * 256 + (int)(request.Center.X * 256)]));
        }

        foreach (Request request in requests)
            atlas.RemoveImage($"p{request.Picture}", isGray: false, request.Callback);
        Assert.Empty(atlas.GetGetter());
        host.WaitUntil(() => ResourceCore.GetInstance().MainPackage.GetAssetSystemImpl()!.AssetRequests.Count == 0);
        Assert.DoesNotContain(host.Entries, entry => entry.Kind is LogKind.Error or LogKind.Exception);
    }

    private static Color32 ColorOf(int picture) => new((byte)(25 * picture), (byte)(250 - 25 * picture), 99);

    private void Call()
    {
        if (requests.Count > 8 || requests.Count > 0 && random.Next(2) == 0)
        {
            Request removed = requests[random.Next(requests.Count)];
            requests.Remove(removed);
            atlas.RemoveImage($"p{removed.Picture}", isGray: false, removed.Callback);
            return;
        }

        var request = new Request { Picture = random.Next(Pictures) };
        request.Callback = (material, uv) =>
        {
            Assert.Contains(request, requests);
            (request.Page, request.Center) = (material?.MainTexture, new(uv.X + uv.Width / 2, uv.Y + uv.Height / 2));
        };
        requests.Add(request);
        atlas.SetTexture($"p{request.Picture}", isGray: false, random.Next(2) == 0, request.Callback);
    }

    private sealed class Request
    {
        public int Picture { get; init; }

        public OnCallBackMetRect Callback { get; set; } = null!;

        public Texture? Page { get; set; }

        public Vector2 Center { get; set; }
    }
}
