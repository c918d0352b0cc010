using System.Buffers.Binary;

namespace Engine.Audio;

/// <summary>
/// The decoder never returns from a file whose last page states an end before the last packet, as after some cuts.
/// So that page gets an end that no sound reaches, and the caller trims the samples.
/// </summary>
internal static class OggEnd
{
    private const int GranuleAt = 6, StreamAt = 14, ChecksumAt = 22, SegmentCountAt = 26, HeaderSize = 27;

    /// <summary>
    /// Replaces the stated length, in sample frames, and returns it. Throws when a page is damaged or cut short.
    /// Drops all other streams, such as the video that some converters make of a cover.
    /// </summary>
    public static long Take(ref byte[] file)
    {
        int kept = 0, sound = Math.Max(0, file.AsSpan().IndexOf("\u0001vorbis"u8) - HeaderSize - 1);
        uint stream = BinaryPrimitives.ReadUInt32LittleEndian(file.AsSpan(sound + StreamAt));
        Span<byte> page = default, last = default;
        for (Span<byte> rest = file; rest.StartsWith("OggS"u8); rest = rest[page.Length..])
        {
            int size = HeaderSize + rest[SegmentCountAt];
            foreach (byte segment in rest[HeaderSize..size])
                size += segment;
            page = rest[..size];
            if (BinaryPrimitives.ReadUInt32LittleEndian(page[ChecksumAt..]) != Checksum(page))
                throw new InvalidDataException("A page is damaged: its checksum is wrong.");
            if (BinaryPrimitives.ReadUInt32LittleEndian(page[StreamAt..]) != stream)
                continue;
            last = file.AsSpan(kept, size);
            page.CopyTo(last);
            kept += size;
        }

        long frames = BinaryPrimitives.ReadInt64LittleEndian(last[GranuleAt..]);
        BinaryPrimitives.WriteInt64LittleEndian(last[GranuleAt..], int.MaxValue);
        BinaryPrimitives.WriteUInt32LittleEndian(last[ChecksumAt..], Checksum(last));
        Array.Resize(ref file, kept);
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
