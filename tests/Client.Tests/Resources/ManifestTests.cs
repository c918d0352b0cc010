using System.IO.Compression;
using BrennAsset;
using Builder;
using Engine.Application;
using Engine.Hosting;

namespace Client.Tests.Resources;

public sealed class ManifestTests
{
    [Fact]
    public void The_smallest_manifest_has_these_bytes()
    {
        const string bytes = "4b 45 56 00 05 00 31 2e 34 2e 36 01 01 00 00 00 04 00 4d 61 69 6e 01 00 31 00 00 00 00 00 00 00 00";
        Assert.Equal(bytes.Replace(" ", ""), Convert.ToHexStringLower(ManifestFile.Bytes(Describe(), "1")));
    }

    /// <summary>If this fails, the layout has changed, and no installed client can read what the builder writes now.</summary>
    [Fact]
    public void A_manifest_that_was_published_in_the_past_is_read_and_written_as_it_was()
    {
        const string name = "PackageManifest_Main_1.0.1.264360957345359";
        using var archive = new ZipArchive(typeof(ManifestTests).Assembly.GetManifestResourceStream(name + ".zip")!);
        using var file = new MemoryStream();
        archive.GetEntry(name + ".bytes")!.Open().CopyTo(file);
        using var host = new HeadlessHost();

        PackageManifest manifest = Read(file.ToArray()).Manifest!;

        PackageBundle bundle = manifest.GetMainPackageBundle("Assets/BrennAssets/BinaryData/outpost_dll.bytes");
        Assert.Equal(("main_assets_brennassets_binarydata_outpost_dll.bytes", true), (bundle.BundleName, bundle.IsRawFile));
        Assert.Equal(file.ToArray(), ManifestFile.Bytes(manifest, manifest.PackageVersion));
    }

    [Fact]
    public void A_manifest_round_trips_through_both_readers()
    {
        using var host = new HeadlessHost();
        PackageManifest written = Describe(4, Asset("a", 1, 0), Asset("wavro", 0), Bundle("ui_main.bundle", "ab12"), Bundle("intro.mp4", "cd34", raw: true));
        written.AssetList[1].AssetTags = ["Wavro"];
        written.BundleList[0].Tags = ["Base", "Hero"];
        written.BundleList[0].ReferenceIDs = [1];
        byte[] file = ManifestFile.Bytes(written, "2024_01");
        string path = $"{Folders.Temporary}/manifest";
        File.WriteAllBytes(path, file);

        foreach (PackageManifest? read in new[] { DeserializeManifest.Deserialize(path), Read(file).Manifest })
        {
            Assert.Equal(("1.4.6", true, 4, "Main", "2024_01"),
                (read!.FileVersion, read.EnableAddressable, read.OutputNameStyle, read.PackageName, read.PackageVersion));
            Assert.Equal(file, ManifestFile.Bytes(read, "2024_01"));
            Assert.Equal("ui_main_ab12.bundle", read.BundleDic["ui_main.bundle"].FileName);
            Assert.Same(read.AssetList[1], Assert.Single(read.WavroAssetList));
            Assert.Same(read.AssetList[1], read.BundleList[0].wavroAsset);
            Assert.Same(read.BundleList[1], read.GetMainPackageBundle("Assets/a"));
            Assert.Same(read.BundleList[0], Assert.Single(read.GetAllDependencies("Assets/a")));
        }
    }

    public static TheoryData<byte[], GameResSystemCode, string> Unusable() => new()
    {
        { [], GameResSystemCode.ManiFestDataError, "" },
        { [1, 2, 3, 4, 5], GameResSystemCode.ManifestFileSignError, "" },
        { [0x4b, 0x45, 0x56, 0, 5, 0, .. "1.4.7"u8], GameResSystemCode.ManiFestVersionError, "The manifest file version are not compatible : 1.4.7 != 1.4.6" },
        { ManifestFile.Bytes(Describe(1, Asset("a", 0), Bundle("a.bundle", "ab12")), "1")[..^7], GameResSystemCode.ManiFestDataError, "*" },
        { ManifestFile.Bytes(Describe(1, Asset("a", 0), Asset("a", 0)), "1"), GameResSystemCode.ManiFestDataError, "AssetPath have existed : Assets/a" },
        { ManifestFile.Bytes(Describe(2, Bundle("a.bundle", "ab12")), "1"), GameResSystemCode.ManiFestDataError, "Invalid name style : 2" },
        { ManifestFile.Bytes(Describe(1, Bundle("a.bundle", "../../evil")), "1"), GameResSystemCode.ManiFestDataError, "*" },
        { ManifestFile.Bytes(Describe(1, Bundle("a.bundle", "..evil")), "1"), GameResSystemCode.ManiFestDataError, "*" },
        // Claims 2,147,483,647 assets.
        { [.. ManifestFile.Bytes(Describe(), "1")[..^8], 255, 255, 255, 127, 0, 0, 0, 0], GameResSystemCode.ManiFestDataError, "*" },
    };

    [Theory]
    [MemberData(nameof(Unusable), DisableDiscoveryEnumeration = true)]
    public void An_invalid_manifest_fails_with_its_error_code(byte[] file, GameResSystemCode code, string error)
    {
        using var host = new HeadlessHost();
        DeserializeManifestOperation operation = Read(file);
        Assert.Equal((EOperationStatus.Failed, code, null), (operation.Status, operation.ErrorCode, operation.Manifest));
        if (error == "*")
            Assert.NotEmpty(operation.Error);
        else
            Assert.Equal(error, operation.Error);
        string path = $"{Folders.Temporary}/manifest";
        File.WriteAllBytes(path, file);
        Assert.Null(DeserializeManifest.Deserialize(path));
        Assert.Null(DeserializeManifest.Deserialize(path + "x"));
    }

    [Fact]
    public void Damage_is_found_while_reading_and_not_later()
    {
        using var host = new HeadlessHost();
        var random = new Random(1);
        object[] records = [.. Enumerable.Range(0, 5).SelectMany(i => new object[] { Asset($"ü{i}", i, 0, 1), Bundle($"{i}.bundle", $"ab{i}") })];
        byte[] whole = ManifestFile.Bytes(Describe(4, records), "1");
        for (int round = 0; round < 2000; round++)
        {
            byte[] damaged = [.. whole[..random.Next(whole.Length / 2, whole.Length + 1)]];
            for (int changes = random.Next(3); changes >= 0; changes--)
                damaged[random.Next(damaged.Length)] = (byte)random.Next(256);
            if (Read(damaged).Manifest is not { } manifest)
                continue;
            Assert.Equal(manifest.AssetList, manifest.AssetList.Select(asset => manifest.AssetDic[asset.AssetPath]));
            Assert.All(manifest.AssetList, asset => Assert.True(manifest.TryGetPackageAsset(asset.AssetPath, out PackageAsset? found) && found == asset));
            Assert.All(manifest.BundleList, bundle => Assert.NotEmpty(bundle.FileName));
        }
    }

    [Fact]
    public void Parsing_is_spread_over_frames_by_the_time_slice()
    {
        using var host = new HeadlessHost();
        OperationSystem.Initialize();
        OperationSystem.MaxTimeSlice = 0;
        var operation = new DeserializeManifestOperation(ManifestFile.Bytes(Describe(1, Asset("a", 0), Asset("b", 0), Bundle("a.bundle", "ab12")), "1"));
        operation.Start();
        operation.Update();
        Assert.Equal((EOperationStatus.None, 0.5f), (operation.Status, operation.Progress));
        for (int i = 0; i < 3; i++)
            operation.Update();
        Assert.Equal(EOperationStatus.Succeed, operation.Status);
    }

    [Fact]
    public void Assets_are_looked_up_by_address_or_by_path()
    {
        using var host = new HeadlessHost();
        PackageManifest byAddress = Read(ManifestFile.Bytes(Describe(1, Asset("a", 0), Bundle("a.bundle", "ab12")), "1")).Manifest!;
        byAddress.InitAssetPathMapping(locationToLower: false);
        AssetInfo info = byAddress.ConvertLocationToAssetInfo("Texture_a", typeof(object));
        Assert.Equal(("Assets/a", "Texture_a", false), (info.AssetPath, info.Address, info.IsInvalid));
        Assert.Same(info, byAddress.ConvertLocationToAssetInfo("Texture_a", typeof(string)));
        Assert.Equal("Assets/a", byAddress.AssetPathMapping["Texture_a"]);
        Assert.Equal("The location is invalid : Texture_b", byAddress.ConvertLocationToAssetInfo("Texture_b", typeof(object)).Error);
        Assert.Empty(host.Entries);
        Assert.Equal("The location is null or empty !", byAddress.ConvertLocationToAssetInfo("", typeof(object)).Error);
        Assert.Equal("Failed to mapping location to asset path, The location is null or empty.", Assert.Single(host.Entries).Text);

        PackageManifest byPath = Describe(1, Asset("Art/Hero.png", 0), Asset("Art/Hero.mat", 0));
        byPath.EnableAddressable = false;
        byPath.InitAssetPathMapping(locationToLower: true);
        Assert.Equal("Assets/Art/Hero.png", byPath.MappingToAssetPath("assets/art/HERO"));
        Assert.Equal("Assets/Art/Hero.mat", byPath.MappingToAssetPath("Assets/Art/Hero.mat"));

        PackageManifest twins = Describe(1, Asset("a", 0), Asset("b", 0));
        twins.AssetList[1].Address = twins.AssetList[0].Address;
        Assert.Equal("Address have existed : Texture_a",
            Assert.Throws<InvalidDataException>(() => twins.InitAssetPathMapping(locationToLower: false)).Message);
    }

    [Fact]
    public void Invalid_bundle_ids_and_asset_paths_throw()
    {
        using var host = new HeadlessHost();
        PackageManifest manifest = Read(ManifestFile.Bytes(Describe(1, Asset("a", 7, -1), Bundle("a.bundle", "ab12")), "1")).Manifest!;
        Assert.Equal("Invalid bundle id : 7 Asset path : Assets/a", Assert.Throws<ArgumentException>(() => manifest.GetMainPackageBundle("Assets/a")).Message);
        Assert.Throws<ArgumentException>(() => manifest.GetAllDependencies("Assets/a"));
        Assert.Null(manifest.TryGetMainPackageBundle("Assets/a"));
        Assert.Throws<InvalidOperationException>(() => manifest.GetMainPackageBundle("Assets/b"));
        Assert.True(manifest.IsIncludeBundleFile("ab12"));
        Assert.False(manifest.IsIncludeBundleFile("AB12"));
    }

    [Fact]
    public void Buffers_refuse_overlong_values_and_access_past_their_end()
    {
        var buffer = new BufferWriter(200_000);
        Assert.Equal("Write string length cannot be greater than 65535 !",
            Assert.Throws<FormatException>(() => buffer.WriteUTF8(new string('a', 65536))).Message);
        Assert.Throws<FormatException>(() => buffer.WriteInt32Array(new int[65536]));
        buffer.WriteUTF8(null);
        buffer.WriteByte(2);
        using var stream = new MemoryStream();
        buffer.WriteToStream(stream);
        var reader = new BufferReader(stream.ToArray());
        Assert.Equal(("", false), (reader.ReadUTF8(), reader.ReadBool()));
        Assert.Throws<IndexOutOfRangeException>(() => reader.ReadByte());
        Assert.Throws<IndexOutOfRangeException>(() => new BufferWriter(3).WriteInt32(1));
    }

    internal static PackageManifest Describe(int nameStyle = 1, params object[] records)
    {
        var manifest = new PackageManifest { EnableAddressable = true, OutputNameStyle = nameStyle, PackageName = "Main" };
        manifest.AssetList.AddRange(records.OfType<PackageAsset>());
        manifest.BundleList.AddRange(records.OfType<PackageBundle>());
        return manifest;
    }

    internal static PackageAsset Asset(string name, int bundle, params int[] needs) =>
        new() { Address = "Texture_" + name, AssetPath = "Assets/" + name, BundleID = bundle, DependIDs = needs };

    internal static PackageBundle Bundle(string name, string hash, bool raw = false) =>
        new() { BundleName = name, FileHash = hash, FileCRC = "0", FileSize = 1, IsRawFile = raw };

    private static DeserializeManifestOperation Read(byte[] file)
    {
        var operation = new DeserializeManifestOperation(file);
        operation.Start();
        operation.Update();
        return operation;
    }
}
