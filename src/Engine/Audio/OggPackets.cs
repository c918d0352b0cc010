using System.Buffers.Binary;

namespace Engine.Audio;

/// <summary>Splits an Ogg file into the packets of its first Vorbis stream.</summary>
internal static class OggPackets
{
    private const int FlagsAt = 5, GranuleAt = 6, SerialAt = 14, ChecksumAt = 22, SegmentCountAt = 26, HeaderSize = 27;
    private const int FirstPageFlag = 2, LastPageFlag = 4;

    private static readonly uint[] crcTable = [.. Enumerable.Range(0, 256).Select(CrcOfByte)];

    /// <summary>The packets, and the stream's length in sample frames as its last page states it. Throws when a page is damaged.</summary>
    public static (List<byte[]> Packets, long Frames) Read(ReadOnlySpan<byte> file)
    {
        var packets = new List<byte[]>();
        var packet = new List<byte>();
        int? serial = null;
        long frames = 0;
        // Some taggers put an ID3 tag before the first page.
        file = file[Math.Max(0, file.IndexOf("OggS"u8))..];
        while (!file.IsEmpty)
        {
            ReadOnlySpan<byte> page = TakePage(ref file);
            ReadOnlySpan<byte> segments = page.Slice(HeaderSize, page[SegmentCountAt]), body = page[(HeaderSize + segments.Length)..];
            int pageSerial = BinaryPrimitives.ReadInt32LittleEndian(page[SerialAt..]);
            if ((page[FlagsAt] & FirstPageFlag) != 0 && body.StartsWith("\u0001vorbis"u8))
                serial ??= pageSerial;
            if (pageSerial != serial)
                continue;
            foreach (byte size in segments)
            {
                packet.AddRange(body[..size]);
                body = body[size..];
                if (size == byte.MaxValue || packet.Count == 0)
                    continue;
                packets.Add([.. packet]);
                packet.Clear();
            }

            frames = BinaryPrimitives.ReadInt64LittleEndian(page[GranuleAt..]);
            if ((page[FlagsAt] & LastPageFlag) != 0)
                break;
        }

        return serial != null ? (packets, frames) : throw new InvalidDataException("It has no Vorbis stream. Other codecs, such as Opus, are not supported.");
    }

    /// <summary>The CRC of a page, with its checksum field taken as zero. Unlike the zip CRC it is not reflected.</summary>
    public static uint Checksum(ReadOnlySpan<byte> page)
    {
        uint crc = 0;
        for (int i = 0; i < page.Length; i++)
            crc = crc << 8 ^ crcTable[crc >> 24 ^ (i is >= ChecksumAt and < SegmentCountAt ? 0u : page[i])];
        return crc;
    }

    private static ReadOnlySpan<byte> TakePage(ref ReadOnlySpan<byte> file)
    {
        if (!file.StartsWith("OggS"u8))
            throw new InvalidDataException("It is not an Ogg file, or a page is damaged.");
        int size = HeaderSize + (file.Length < HeaderSize ? 0 : file[SegmentCountAt]);
        if (size <= file.Length)
        {
            foreach (byte segment in file[HeaderSize..size])
                size += segment;
        }

        if (size > file.Length)
            throw new InvalidDataException("It is cut short.");
        ReadOnlySpan<byte> page = file[..size];
        file = file[size..];
        if (Checksum(page) != BinaryPrimitives.ReadUInt32LittleEndian(page[ChecksumAt..]))
            throw new InvalidDataException("A page is damaged: its checksum is wrong.");
        return page;
    }

    private static uint CrcOfByte(int value)
    {
        uint crc = (uint)value << 24;
        for (int bit = 0; bit < 8; bit++)
            crc = crc << 1 ^ (crc >> 31) * 0x04C11DB7;
        return crc;
    }
}
