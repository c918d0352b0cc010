using System.Buffers.Binary;

namespace Engine.Audio;

/// <summary>Reads the encoder delay and padding from the info frame of an MP3 file. Without trimming them a loop has a gap.</summary>
internal static class Mp3Gapless
{
    private const int DecoderDelay = 529, InfoFrameSize = 192;

    /// <summary>The sample frames to skip and to keep; null when the file has no info frame that says so.</summary>
    public static (int Skip, long Length)? Read(ReadOnlySpan<byte> file)
    {
        file = file[Math.Min(file.Length, TagSize(file))..];
        if (file.Length < InfoFrameSize || file[0] != 0xFF || (file[1] & 0xE0) != 0xE0)
            return null;
        bool isMpeg1 = (file[1] & 0x18) == 0x18, isMono = (file[3] & 0xC0) == 0xC0;
        ReadOnlySpan<byte> info = file[(4 + (isMpeg1 ? isMono ? 17 : 32 : isMono ? 9 : 17))..];
        int flags = info[7];
        if (!info.StartsWith("Info"u8) && !info.StartsWith("Xing"u8) || (flags & 1) == 0)
            return null;
        long frames = BinaryPrimitives.ReadUInt32BigEndian(info[8..]);
        // The optional byte count, seek table and quality come before the encoder's own tag.
        ReadOnlySpan<byte> tag = info[(12 + ((flags & 2) != 0 ? 4 : 0) + ((flags & 4) != 0 ? 100 : 0) + ((flags & 8) != 0 ? 4 : 0))..];
        int delay = tag[21] << 4 | tag[22] >> 4, padding = (tag[22] & 15) << 8 | tag[23];
        long length = frames * (isMpeg1 ? 1152 : 576) - delay - padding;
        return tag[0] != 0 && length > 0 ? (delay + DecoderDelay, length) : null;
    }

    /// <summary>
    /// Returns a copy without the encoder's name in the info frame. The decoder trims the files of that encoder, too, but 12 ms too early at both ends.
    /// </summary>
    public static byte[] HideEncoder(byte[] file)
    {
        byte[] copy = [.. file];
        Span<byte> info = copy.AsSpan(TagSize(file));
        if (info[..Math.Min(info.Length, InfoFrameSize)].IndexOf("LAME"u8) is >= 0 and var name)
            info[name] = 0;
        return copy;
    }

    /// <summary>The stated size of the ID3 tag that the file starts with; 0 without one.</summary>
    public static int TagSize(ReadOnlySpan<byte> file) =>
        file.Length >= 10 && file.StartsWith("ID3"u8) ? 10 + ((file[6] & 127) << 21 | (file[7] & 127) << 14 | (file[8] & 127) << 7 | file[9] & 127) : 0;
}
