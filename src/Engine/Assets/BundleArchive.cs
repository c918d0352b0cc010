using System.IO.Compression;
using System.IO.Hashing;

namespace Engine.Assets;

/// <summary>The zip archive of a bundle. One reader at a time gets right bytes, so it is open twice: for the main thread, and for loads beside it.</summary>
internal sealed class BundleArchive : AssetSource
{
    private readonly Func<Stream> open;
    private readonly Lock gate = new();
    private Reader main;
    private Reader? beside;
    private volatile bool isClosed;

    /// <summary>Throws when it is no archive.</summary>
    public BundleArchive(AssetStore store, string label, Func<Stream> open) : base(store)
    {
        Label = label;
        this.open = open;
        main = new(open());
        Index = new([.. main.Paths]);
    }

    public override string Label { get; }

    public override PathIndex Index { get; }

    public override bool IsClosed => isClosed;

    public bool HasReadErrors { get; private set; }

    public override byte[] Read(string path, bool ahead)
    {
        try
        {
            if (!ahead)
                return main.Read(path);
            lock (gate)
            {
                ObjectDisposedException.ThrowIf(isClosed, this);
                return (beside ??= new(open())).Read(path);
            }
        }
        catch
        {
            HasReadErrors = true;
            throw;
        }
    }

    public void Reopen()
    {
        var reader = new Reader(open());
        main.Dispose();
        main = reader;
        lock (gate)
        {
            beside?.Dispose();
            beside = null;
        }

        HasReadErrors = false;
        ForgetFailures();
    }

    public override void Close()
    {
        main.Dispose();
        lock (gate)
        {
            isClosed = true;
            beside?.Dispose();
        }
    }

    private sealed class Reader : IDisposable
    {
        private readonly ZipArchive archive;
        private readonly Dictionary<string, ZipArchiveEntry> entries = [];

        public Reader(Stream stream)
        {
            try
            {
                archive = new ZipArchive(stream, ZipArchiveMode.Read);
                foreach (ZipArchiveEntry entry in archive.Entries)
                {
                    if (!entry.FullName.EndsWith('/'))
                        entries.TryAdd(entry.FullName, entry);
                }
            }
            catch
            {
                stream.Dispose();
                throw;
            }
        }

        public IEnumerable<string> Paths => entries.Keys;

        public byte[] Read(string path)
        {
            ZipArchiveEntry entry = entries[path];
            byte[] bytes = new byte[entry.Length];
            using (Stream stream = entry.Open())
                stream.ReadExactly(bytes);
            if (Crc32.HashToUInt32(bytes) != entry.Crc32)
                throw new InvalidDataException("Its content is damaged.");
            return bytes;
        }

        public void Dispose() => archive.Dispose();
    }
}
