namespace Engine.Audio;

/// <summary>
/// The MP3 decoder accepts an ID3 tag or a RIFF header wherever it searches for the next frame, and allocates whatever size that states.
/// Once such a header is overwritten with zeros, the decoder skips it as junk. It also trims the files of one encoder, but 12 ms too early at
/// both ends; without that encoder's name, <see cref="Mp3Gapless"/> does all the trimming.
/// </summary>
internal static class Mp3Sanitizer
{
    private const int MaxRiffHeaderSize = 4096, RiffChunkHeaderSize = 8, InfoFrameSize = 192;

    /// <summary>Returns a copy without RIFF headers, the encoder's name, and the signatures of ID3 tags that claim more than the file's length.</summary>
    public static byte[] Sanitize(byte[] file)
    {
        byte[] copy = [.. file];
        Span<byte> info = copy.AsSpan(Mp3Gapless.TagSize(file));
        if (info[..Math.Min(info.Length, InfoFrameSize)].IndexOf("LAME"u8) is >= 0 and var name)
            info[name] = 0;
        for (Span<byte> rest = copy; rest.IndexOfAny("IR"u8) is >= 0 and var found; rest = rest[1..])
        {
            rest = rest[found..];
            if (IsId3Header(rest) && Mp3Gapless.TagSize(rest) > file.Length)
                rest[0] = 0;
            else if (rest.Length >= 12 && rest.StartsWith("RIFF"u8) && rest[8..].StartsWith("WAVE"u8))
                ClearRiffHeader(rest[..Math.Min(rest.Length, MaxRiffHeaderSize)]);
        }

        return copy;
    }

    // Audio data can contain the three letters by chance, so the version and the size bytes must be valid too.
    private static bool IsId3Header(ReadOnlySpan<byte> bytes) =>
        bytes.StartsWith("ID3"u8) && bytes[3..] is [>= 2 and <= 4, _, _, < 128, < 128, < 128, < 128, ..];

    // Clears up to the audio data, so that no size field is mistaken for a frame header. Without a data chunk only the start is cleared.
    private static void ClearRiffHeader(Span<byte> bytes) =>
        bytes[..Math.Min(bytes.Length, bytes.IndexOf("data"u8) + RiffChunkHeaderSize)].Clear();
}
