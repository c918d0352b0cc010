using System.Text;

namespace BrennAsset;

/// <summary>
/// The assets of a manifest file. Only their positions are kept, and a record is made when it is first asked for: a client reads the whole manifest at every
/// start, but loads few of the assets. Main thread only.
/// </summary>
internal sealed class ManifestAssets
{
    private readonly BufferReader file;
    private readonly int[] positions;
    private readonly PackageAsset?[] records;
    private readonly HashSet<int> byPath;
    private HashSet<int>? byAddress;
    private int count;

    public ManifestAssets(byte[] file, int capacity)
    {
        this.file = new BufferReader(file);
        positions = new int[capacity];
        records = new PackageAsset?[capacity];
        byPath = new HashSet<int>(capacity, new TextComparer(this, byPath: true));
    }

    /// <summary>The assets of the audio banks.</summary>
    public List<PackageAsset> WavroAssets { get; } = [];

    /// <summary>True once assets can be found by their address.</summary>
    public bool HasAddresses => byAddress != null;

    private PackageAsset this[int index] => records[index] ??= Read(positions[index]);

    /// <summary>Checks the record at the reader's position and moves the reader behind it. Throws if another asset has the same path.</summary>
    public void Add(BufferReader reader)
    {
        int index = count++;
        positions[index] = reader.Position;
        reader.ReadUTF8Bytes();
        reader.ReadUTF8Bytes();
        bool isWavro = Array.IndexOf(reader.ReadUTF8Array(), BrennAssetDefine.WavroTag) >= 0;
        reader.ReadInt32();
        reader.SkipInt32Array();
        if (!byPath.Add(index))
            throw new InvalidDataException($"AssetPath have existed : {this[index].AssetPath}");
        if (isWavro)
            WavroAssets.Add(this[index]);
    }

    /// <summary>Prepares <see cref="FindByAddress"/>. Throws if two assets have the same address.</summary>
    public void IndexAddresses()
    {
        var addresses = new HashSet<int>(count, new TextComparer(this, byPath: false));
        for (int i = 0; i < count; i++)
        {
            if (!addresses.Add(i))
                throw new InvalidDataException($"Address have existed : {this[i].Address}");
        }

        byAddress = addresses;
    }

    public PackageAsset? FindByPath(string path) => Find(byPath, path);

    public PackageAsset? FindByAddress(string address) => Find(byAddress!, address);

    /// <summary>All records, in the order of the file.</summary>
    public List<PackageAsset> ToList()
    {
        var list = new List<PackageAsset>(count);
        for (int i = 0; i < count; i++)
            list.Add(this[i]);
        return list;
    }

    private PackageAsset? Find(HashSet<int> index, string text) =>
        index.GetAlternateLookup<string>().TryGetValue(text, out int found) ? this[found] : null;

    private PackageAsset Read(int position)
    {
        file.Position = position;
        var asset = new PackageAsset
        {
            Address = file.ReadUTF8(),
            AssetPath = file.ReadUTF8(),
            AssetTags = file.ReadUTF8Array(),
            BundleID = file.ReadInt32(),
            DependIDs = file.ReadInt32Array(),
        };
        asset.IsWavro = asset.HasTag(BrennAssetDefine.WavroTag);
        return asset;
    }

    /// <summary>Compares assets by their path or address, which stay in the file until two hashes are equal.</summary>
    private sealed class TextComparer(ManifestAssets assets, bool byPath) : IEqualityComparer<int>, IAlternateEqualityComparer<string, int>
    {
        private const int UsualLength = 256;

        public bool Equals(int first, int second) => first == second || TextOf(first) == TextOf(second);

        public bool Equals(string text, int asset) => text == TextOf(asset);

        public int GetHashCode(int asset)
        {
            assets.file.Position = assets.positions[asset];
            ReadOnlySpan<byte> bytes = assets.file.ReadUTF8Bytes();
            if (byPath)
                bytes = assets.file.ReadUTF8Bytes();
            Span<char> text = bytes.Length <= UsualLength ? stackalloc char[UsualLength] : new char[bytes.Length];
            return string.GetHashCode(text[..Encoding.UTF8.GetChars(bytes, text)]);
        }

        public int GetHashCode(string text) => string.GetHashCode(text.AsSpan());

        public int Create(string text) => throw new NotSupportedException("Assets are only added by their position.");

        private string TextOf(int asset) => byPath ? assets[asset].AssetPath : assets[asset].Address;
    }
}
