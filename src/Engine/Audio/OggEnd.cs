using System.Buffers.Binary;

namespace Engine.Audio;

/// <summary>
/// The decoder never returns from a file whose last page states an end before the last packet, as after some cuts.
/// So that page gets an end that no sound reaches, and the caller trims the samples.
/// </summary>
internal static class OggEnd
{
    private const int GranuleAt = 6, ChecksumAt = 22, SegmentCountAt = 26, HeaderSize = 27;

    /// <summary>Replaces the stated length, in sample frames, and returns it. Throws when a page is damaged or cut short.</summary>
    public static long Take(Span<byte> file)
    {
        Span<byte> page = default;
        for (Span<byte> rest = file; rest.StartsWith("OggS"u8); rest = rest[page.Length..])
        {
            int size = HeaderSize + rest[SegmentCountAt];
            foreach (byte segment in rest[HeaderSize..size])
                size += segment;
            page = rest[..size];
            if (BinaryPrimitives.ReadUInt32LittleEndian(page[ChecksumAt..]) != Checksum(page))
                throw new InvalidDataException("A page is damaged: its checksum is wrong.");
        }

        long frames = BinaryPrimitives.ReadInt64LittleEndian(page[GranuleAt..]);
        BinaryPrimitives.WriteInt64LittleEndian(page[GranuleAt..], int.MaxValue);
        BinaryPrimitives.WriteUInt32LittleEndian(page[ChecksumAt..], Checksum(page));
        return frames;
    }

    /// <summary>The CRC of a page, with its checksum field taken as zero. Unlike the zip CRC it is not reflected.</summary>
    public static uint Checksum(ReadOnlySpan<byte> page)
    {
        uint crc = 0;
        for (int i = 0; i < page.Length; i++)
        {
            crc ^= i is >= ChecksumAt and < SegmentCountAt ? 0 : (uint)page[i] << 24;
            for (int bit = 0; bit < 8; bit++)
                crc = crc << 1 ^ (crc >> 31) * 0x04C11DB7;
        }

        return crc;
    }
}
