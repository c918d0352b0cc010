/*
 * Serves a zip archive's files through two readers over separate streams: one for the main thread,
 * one that background loads share under a lock. The constructor opens the main reader at once, so
 * an unreadable archive fails there, and builds the index from its paths. The background reader
 * opens on the first read ahead. Each read checks length and checksum before returning bytes; a
 * failure sets the error flag and is rethrown.
 */
using System.IO.Compression;
using System.IO.Hashing;

namespace Engine.Assets;

/// <summary>A bundle's zip archive. ZipArchive is not thread-safe, so the main thread and the background loads each get their own.</summary>
internal sealed class BundleArchive : AssetSource
{
    private readonly Func<Stream> open;
    private readonly Lock gate = new();
    private readonly Reader main;
    private Reader? background;
    private volatile bool isClosed;

    /// <summary>Opens the archive; throws <see cref="InvalidDataException"/> if the stream is not a zip file.</summary>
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
                // Tested inside the lock, since a load that starts after closing would otherwise
                // open a stream that nothing disposes.
                ObjectDisposedException.ThrowIf(isClosed, this);
                return (background ??= new(open())).Read(path);
            }
        }
        catch
        {
            HasReadErrors = true;
            throw;
        }
    }

    public override void Close()
    {
        main.Dispose();
        // Waits for a background read in progress, so that its archive isn't disposed under it.
        lock (gate)
        {
            isClosed = true;
            background?.Dispose();
        }
    }

    private sealed class Reader : IDisposable
    {
        private const int UsualCompressionRatio = 8;

        private readonly long fileSize;
        private readonly ZipArchive archive;
        private readonly Dictionary<string, ZipArchiveEntry> entries = [];

        public Reader(Stream stream)
        {
            try
            {
                fileSize = stream.Length;
                archive = new ZipArchive(stream, ZipArchiveMode.Read);
                foreach (ZipArchiveEntry entry in archive.Entries)
                {
                    // Skips directory entries. Of several entries with the same name, the first
                    // counts.
                    if (!entry.FullName.EndsWith('/'))
                        entries.TryAdd(entry.FullName, entry);
                }
            }
            catch
            {
                // No Reader exists yet to dispose the stream; after success, the archive closes
                // it.
                stream.Dispose();
                throw;
            }
        }

        public IEnumerable<string> Paths => entries.Keys;

        public byte[] Read(string path)
        {
            ZipArchiveEntry entry = entries[path];
            if (entry.Length < 0 || entry.Length > Array.MaxLength || entry.CompressedLength < 0 || entry.CompressedLength > fileSize)
                throw new InvalidDataException("Its stated length is impossible.");
            // The stated length may be false, so beyond the usual ratio the buffer only grows as the content arrives.
            byte[] bytes = new byte[Math.Min(entry.Length, (entry.CompressedLength + 1) * UsualCompressionRatio)];
            using Stream stream = entry.Open();
            int filled = stream.ReadAtLeast(bytes, bytes.Length, throwOnEndOfStream: false);
            // A full buffer below the stated length means more may follow: with 100 compressed and
            // 5000 stated bytes it grows from 808 to 3232 to 5000. The 1 added above keeps the
            // first size above zero, without which this loop could spin forever.
            while (filled == bytes.Length && filled < entry.Length)
            {
                Array.Resize(ref bytes, (int)Math.Min(entry.Length, filled * 4L));
                filled += stream.ReadAtLeast(bytes.AsSpan(filled), bytes.Length - filled, throwOnEndOfStream: false);
            }

            // The buffer never exceeds the stated length, so the checksum is only computed over a
            // completely filled array.
            if (filled < entry.Length || Crc32.HashToUInt32(bytes) != entry.Crc32)
                throw new InvalidDataException("Its content is damaged.");
            return bytes;
        }

        public void Dispose() => archive.Dispose();
    }
}
