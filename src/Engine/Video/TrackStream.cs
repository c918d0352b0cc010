using System.Diagnostics;
using System.Globalization;
using System.Runtime.InteropServices;
using Engine.Audio;

namespace Engine.Video;

/// <summary>Decodes a video's audio track into a ring buffer ahead of playback. Samples that aren't decoded yet read as silence.</summary>
internal sealed class TrackStream : SoundData, IDisposable
{
    private const int RingFrames = 1 << 18;

    // Frames kept behind the read position, because the resampler looks back.
    private const int LookBackFrames = 4096;

    private readonly float[] samples = new float[RingFrames * 2];
    private readonly SemaphoreSlim room = new(0);
    private readonly Process process;
    private long written, taken;
    private volatile bool isDisposed;

    public TrackStream(VideoFile video, int track, double seconds) : base(int.MaxValue, 2, SoundRenderer.SampleRate)
    {
        // The filter fills gaps with silence, above all the one before a track that begins later than the picture.
        process = VideoFile.Start(["-v", "error", "-ss", seconds.ToString(CultureInfo.InvariantCulture), "-i", "file:" + video.Path, "-map", $"0:a:{track}",
            "-af", "aresample=async=1:first_pts=0", "-ac", "2", "-ar", SoundRenderer.SampleRate.ToString(CultureInfo.InvariantCulture), "-f", "f32le", "-"]);
        process.StandardError.Close();
        Task.Run(Read);
    }

    public override float this[int index]
    {
        get => samples[index % samples.Length];
        set => throw new NotSupportedException();
    }

    public void Dispose()
    {
        isDisposed = true;
        try
        {
            process.Kill();
        }
        catch (InvalidOperationException)
        {
            // The process has already exited.
        }

        room.Release();
    }

    protected override void CopyStereo(int index, Span<float> into)
    {
        long first = index / 2, end = Volatile.Read(ref written);
        for (int i = 0; i < into.Length; i += 2, first++)
        {
            int at = (int)(first % RingFrames) * 2;
            bool isDecoded = first < end && first >= end - RingFrames;
            (into[i], into[i + 1]) = isDecoded ? (samples[at], samples[at + 1]) : (0, 0);
        }

        Volatile.Write(ref taken, first);
        if (room.CurrentCount == 0)
            room.Release();
    }

    private async Task Read()
    {
        byte[] buffer = new byte[1 << 14];
        try
        {
            Stream stream = process.StandardOutput.BaseStream;
            while (!isDisposed && await stream.ReadAtLeastAsync(buffer, buffer.Length, throwOnEndOfStream: false).ConfigureAwait(false) is > 0 and var count)
            {
                while (written + buffer.Length / 8 > Volatile.Read(ref taken) + RingFrames - LookBackFrames && !isDisposed)
                    await room.WaitAsync().ConfigureAwait(false);
                ReadOnlySpan<float> got = MemoryMarshal.Cast<byte, float>(buffer.AsSpan(0, count / 8 * 8));
                for (int i = 0; i < got.Length; i++)
                    samples[(written * 2 + i) % samples.Length] = got[i];
                Volatile.Write(ref written, written + got.Length / 2);
            }
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException)
        {
            // The stream was disposed in the middle of a read.
        }
        finally
        {
            process.Dispose();
        }
    }
}
