using System.Buffers.Binary;
using Engine.Assets;
using NAudio.Wave;
using NLayer;
using NVorbis;

namespace Engine.Audio;

/// <summary>Decodes WAV, Ogg Vorbis and MP3 files, and registers the asset readers for sounds and mixers.</summary>
internal static class AudioAssets
{
    private const int ChunkFrames = 1 << 14;
    private const int MaxChannels = 32;
    private const int MaxVorbisBlock = 8192;
    private const int MinSampleRate = 1000, MaxSampleRate = 768_000;

    // Silence compresses almost without limit. These allow three minutes of it, and any length at 3 kbit/s or more.
    private const int AlwaysAllowedSamples = 1 << 24, MaxSamplesPerFileByte = 256;

    /// <summary>The decoder for each file extension.</summary>
    public static Dictionary<string, Func<byte[], SoundData>> Decoders { get; } = new()
    {
        [".wav"] = Guarded(Wave),
        [".ogg"] = Guarded(Vorbis),
        [".mp3"] = Guarded(Mpeg),
    };

    public static void Register(AssetKinds kinds)
    {
        foreach (var (extension, decode) in Decoders)
            kinds.Add(extension, file => decode(file.Bytes), static (_, sound) => new SoundClip(sound));
        kinds.AddDocument(".mixer", MixerReader.Make);
    }

    /// <summary>Wraps a decoder's incidental exceptions, such as an index out of range, in one that says that the file is damaged.</summary>
    private static Func<byte[], SoundData> Guarded(Func<byte[], SoundData> decode) => file =>
    {
        try
        {
            return decode(file);
        }
        catch (Exception e) when (e is not InvalidDataException)
        {
            throw new InvalidDataException($"The sound is damaged or in an unsupported format ({e.Message})", e);
        }
    };

    private static SoundData Wave(byte[] file)
    {
        // An RF64 file starts with a chunk of 64-bit sizes, and the reader allocates whatever length that chunk states.
        if (file.Length >= 20 && file.AsSpan().StartsWith("RF64"u8) && BinaryPrimitives.ReadUInt32LittleEndian(file.AsSpan(16)) > file.Length)
            throw new InvalidDataException("Its header is damaged: a chunk is longer than the file.");
        using var reader = new WaveFileReader(new MemoryStream(file, writable: false));
        WaveFormat format = reader.WaveFormat;
        CheckFormat(format.Channels, format.SampleRate);
        ISampleProvider samples = reader.ToSampleProvider();
        if (format.BlockAlign != format.Channels * format.BitsPerSample / 8)
            throw new InvalidDataException(
                $"Its header is damaged: {format.Channels} samples of {format.BitsPerSample} bits are not {format.BlockAlign} bytes.");
        return new Pcm16Sound(ReadAll(samples.Read, format.Channels, file.Length), format.Channels, format.SampleRate);
    }

    private static SoundData Vorbis(byte[] file)
    {
        // Some taggers put an ID3 tag before the first page.
        byte[] pages = file[Math.Max(0, file.AsSpan().IndexOf("OggS"u8))..];
        long frames = OggEnd.Take(ref pages);
        using var reader = new VorbisReader(new MemoryStream(pages));
        int channels = reader.Channels;
        CheckFormat(channels, reader.SampleRate);
        // The decoder turns surround streams into noise.
        if (channels > 2)
            throw new InvalidDataException($"It has {channels} channels, but Ogg files must be mono or stereo. Use WAV for surround sound.");
        short[] samples = ReadAll(reader.ReadSamples, channels, file.Length);
        // The last block is padded. A larger difference means that the stream was cut out of a longer one.
        if (frames > 0 && samples.Length / channels - frames is > 0 and <= MaxVorbisBlock)
            samples = samples[..((int)frames * channels)];
        return new Pcm16Sound(samples, channels, reader.SampleRate);
    }

    private static SoundData Mpeg(byte[] file)
    {
        if (Mp3Gapless.TagSize(file) > file.Length)
            throw new InvalidDataException("It is cut short: its ID3 tag is longer than the file.");
        using var reader = new MpegFile(new MemoryStream(Mp3Gapless.HideEncoder(file), writable: false));
        int channels = reader.Channels;
        short[] samples = ReadAll(reader.ReadSamples, channels, file.Length);
        if (Mp3Gapless.Read(file) is var (skip, length) && skip < samples.Length / channels)
            samples = samples[(skip * channels)..(int)Math.Min(samples.Length, (skip + length) * channels)];
        return new Pcm16Sound(samples, channels, reader.SampleRate);
    }

    private static void CheckFormat(int channels, int sampleRate)
    {
        if (channels is < 1 or > MaxChannels)
            throw new InvalidDataException($"It has {channels} channels; a sound has 1 to {MaxChannels}.");
        if (sampleRate is < MinSampleRate or > MaxSampleRate)
            throw new InvalidDataException($"Its sample rate is {sampleRate} Hz; it must be {MinSampleRate} to {MaxSampleRate}.");
    }

    private delegate int Reader(Span<float> into);

    private static short[] ReadAll(Reader read, int channels, long fileSize)
    {
        var chunks = new List<short[]>();
        float[] buffer = new float[ChunkFrames * channels];
        long total = 0;
        while (read(buffer) is > 0 and var count)
        {
            total += count;
            if (total > Math.Max(AlwaysAllowedSamples, fileSize * MaxSamplesPerFileByte))
                throw new InvalidDataException($"It expands to more than {total} samples, far more than its {fileSize} bytes justify.");
            short[] chunk = new short[count];
            for (int i = 0; i < count; i++)
                chunk[i] = Pcm16Sound.Pack(buffer[i]);
            chunks.Add(chunk);
        }

        if (total < channels)
            throw new InvalidDataException("It holds no sound.");
        short[] all = new short[total];
        int offset = 0;
        foreach (short[] chunk in chunks)
        {
            chunk.CopyTo(all, offset);
            offset += chunk.Length;
        }

        return all;
    }
}
