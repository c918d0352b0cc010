using Engine.Assets;
using NAudio.Wave;
using NLayer;
using NVorbis;

namespace Engine.Audio;

/// <summary>The readers of sounds and mixers.</summary>
internal static class AudioKinds
{
    private const int Piece = 1 << 14;

    /// <summary>The decoder for each file extension.</summary>
    public static Dictionary<string, Func<byte[], SoundData>> Decoders { get; } = new() { [".wav"] = Wave, [".ogg"] = Vorbis, [".mp3"] = Mpeg };

    public static void Enter(AssetKinds kinds)
    {
        foreach (var (extension, decode) in Decoders)
            kinds.Add(extension, file => decode(file.Bytes), static (_, sound) => new SoundClip(sound));
        kinds.Add(".mixer", StoredDocument.Decode, MixerReader.Make);
    }

    private static SoundData Wave(byte[] file)
    {
        using var reader = new WaveFileReader(new MemoryStream(file, writable: false));
        ISampleProvider samples = reader.ToSampleProvider();
        return new PackedSound(ReadAll(samples.Read, samples.WaveFormat.Channels), samples.WaveFormat.Channels, samples.WaveFormat.SampleRate);
    }

    private static SoundData Vorbis(byte[] file)
    {
        using var reader = new VorbisReader(new MemoryStream(file, writable: false), closeOnDispose: true);
        // The decoder turns surround streams into noise.
        if (reader.Channels > 2)
            throw new InvalidDataException($"It has {reader.Channels} channels, but Ogg files must be mono or stereo. Use WAV for surround sound.");
        return new PackedSound(ReadAll(reader.ReadSamples, reader.Channels), reader.Channels, reader.SampleRate);
    }

    private static SoundData Mpeg(byte[] file)
    {
        using var reader = new MpegFile(new MemoryStream(file, writable: false));
        int channels = reader.Channels;
        short[] samples = ReadAll(reader.ReadSamples, channels);
        if (Mp3Gapless.Read(file) is var (skip, length) && skip < samples.Length / channels)
            samples = samples[(skip * channels)..(int)Math.Min(samples.Length, (skip + length) * channels)];
        return new PackedSound(samples, channels, reader.SampleRate);
    }

    private delegate int Reader(Span<float> into);

    private static short[] ReadAll(Reader read, int channels)
    {
        var pieces = new List<short[]>();
        float[] buffer = new float[Piece * channels];
        while (read(buffer) is > 0 and var count)
        {
            short[] packed = new short[count];
            for (int i = 0; i < count; i++)
                packed[i] = PackedSound.Pack(buffer[i]);
            pieces.Add(packed);
        }

        if (pieces.Count == 0)
            throw new InvalidDataException("It holds no sound.");
        short[] all = new short[pieces.Sum(piece => piece.Length)];
        int place = 0;
        foreach (short[] piece in pieces)
        {
            piece.CopyTo(all, place);
            place += piece.Length;
        }

        return all;
    }
}
