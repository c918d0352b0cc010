using NVorbis;
using NVorbis.Contracts;

namespace Engine.Audio;

/// <summary>
/// Feeds the Vorbis decoder, which trusts every count in a file: it allocates what the headers ask for, and never finishes when the
/// last granule position is too small. So the headers are checked first, and the decoder sees neither tags nor granule positions.
/// </summary>
internal sealed class VorbisSource : NVorbis.Contracts.IPacketProvider
{
    public const int MaxBlockSize = 8192;

    private const int MinBlockSize = 64;
    private const int SignatureBits = 7 * 8;

    // For all codebooks together, as the decoder unpacks them: 4 MB of floats.
    private const int MaxCodebookValues = 1 << 20;

    private readonly List<byte[]> packets;
    private int next;

    /// <summary>Throws when the pages or the headers are damaged.</summary>
    public VorbisSource(byte[] file)
    {
        (packets, Frames) = OggPackets.Read(file);
        if (packets.Count < 3)
            throw new InvalidDataException("It is cut short.");
        CheckIdentification(packets[0]);
        packets[1] = [.. "\u0003vorbis"u8, .. new byte[8], 1];
        CheckCodebooks(new Packet(packets[2]));
    }

    /// <summary>The length in sample frames that the file states.</summary>
    public long Frames { get; }

    public bool CanSeek => false;

    public int StreamSerial => 0;

    public IPacket? GetNextPacket() => next < packets.Count ? new Packet(packets[next++]) : null;

    public IPacket? PeekNextPacket() => next < packets.Count ? new Packet(packets[next]) : null;

    public long GetGranuleCount() => Frames;

    public long SeekTo(long granulePos, int preRoll, GetPacketGranuleCount getPacketGranuleCount) => throw new NotSupportedException();

    private static void CheckIdentification(byte[] header)
    {
        if (header.Length < 30)
            throw new InvalidDataException("Its Vorbis header is cut short.");
        int channels = header[11], shortBlock = 1 << (header[28] & 15), longBlock = 1 << (header[28] >> 4);
        // The decoder turns surround streams into noise.
        if (channels is < 1 or > 2)
            throw new InvalidDataException($"It has {channels} channels, but Ogg files must be mono or stereo. Use WAV for surround sound.");
        if (shortBlock < MinBlockSize || shortBlock > longBlock || longBlock > MaxBlockSize)
            throw new InvalidDataException($"Its Vorbis header is damaged: the block sizes are {shortBlock} and {longBlock}.");
    }

    private static void CheckCodebooks(IPacket setup)
    {
        setup.SkipBits(SignatureBits);
        long values = 0;
        for (int books = Read(setup, 8) + 1; books > 0; books--)
        {
            int sync = Read(setup, 24), dimensions = Read(setup, 16), entries = Read(setup, 24);
            values += (long)entries * dimensions;
            if (sync != 0x564342 || dimensions == 0 || entries == 0 || values > MaxCodebookValues)
                throw DamagedCodebook();
            SkipCodeLengths(setup, entries);
            SkipLookupTable(setup, entries, dimensions);
        }
    }

    private static void SkipCodeLengths(IPacket setup, int entries)
    {
        bool isOrdered = Read(setup, 1) == 1;
        if (isOrdered)
        {
            for (int length = Read(setup, 5) + 1; entries > 0; length++)
            {
                entries -= Read(setup, int.Log2(entries) + 1);
                if (length > 32 || entries < 0)
                    throw DamagedCodebook();
            }

            return;
        }

        bool isSparse = Read(setup, 1) == 1;
        for (int i = 0; i < entries; i++)
        {
            if (!isSparse || Read(setup, 1) == 1)
                Read(setup, 5);
        }
    }

    private static void SkipLookupTable(IPacket setup, int entries, int dimensions)
    {
        int type = Read(setup, 4);
        if (type == 0)
            return;
        // Skips the minimum and the delta value, two floats.
        setup.SkipBits(64);
        int valueBits = Read(setup, 4) + 1;
        setup.SkipBits(1);
        int count = type switch
        {
            1 => (int)(Math.Pow(entries, 1.0 / dimensions) + 1e-9),
            2 => entries * dimensions,
            _ => throw DamagedCodebook(),
        };
        for (int i = 0; i < count; i++)
            Read(setup, valueBits);
    }

    private static int Read(IPacket setup, int bits) => setup.BitsRemaining >= bits ? (int)setup.ReadBits(bits) : throw DamagedCodebook();

    private static InvalidDataException DamagedCodebook() => new("A Vorbis codebook is damaged.");

    private sealed class Packet(byte[] bytes) : DataPacket
    {
        private int position;

        protected override int TotalBits => bytes.Length * 8;

        public override void Reset()
        {
            position = 0;
            base.Reset();
        }

        protected override int ReadNextByte() => position < bytes.Length ? bytes[position++] : -1;
    }
}
