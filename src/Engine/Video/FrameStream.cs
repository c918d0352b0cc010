using System.Diagnostics;
using System.Globalization;
using System.Threading.Channels;

namespace Engine.Video;

/// <summary>Decodes a few video frames ahead of playback, in an ffmpeg process. Frame buffers are recycled through <see cref="GiveBack"/>.</summary>
internal sealed class FrameStream : IDisposable
{
    private const int Ahead = 4;

    private readonly Channel<byte[]> free = Channel.CreateUnbounded<byte[]>(), full = Channel.CreateUnbounded<byte[]>();
    private readonly Process process;

    public FrameStream(VideoFile video, double seconds, int width, int height)
    {
        (Width, Height) = (width, height);
        process = VideoFile.Start(["-v", "error", "-ss", seconds.ToString(CultureInfo.InvariantCulture), "-i", "file:" + video.Path, "-map", "0:v:0",
            "-vf", $"scale={width}:{height},vflip", "-r", video.Rate.ToString(CultureInfo.InvariantCulture), "-pix_fmt", "rgba", "-f", "rawvideo", "-"]);
        for (int i = 0; i < Ahead; i++)
            free.Writer.TryWrite(new byte[width * height * 4]);
        Task.Run(Read);
    }

    public int Width { get; }
    public int Height { get; }

    /// <summary>The decoder's first error, or empty. Final once <see cref="IsOver"/> is true.</summary>
    public string Error { get; private set; } = "";

    /// <summary>True once the decoder has ended and all its frames have been taken.</summary>
    public bool IsOver => full.Reader.Completion.IsCompleted;

    /// <summary>Takes the next RGBA frame, bottom row first; false when it isn't decoded yet.</summary>
    public bool TryTake([NotNullWhen(true)] out byte[]? frame) => full.Reader.TryRead(out frame);

    public void GiveBack(byte[] frame) => free.Writer.TryWrite(frame);

    public void Dispose()
    {
        free.Writer.TryComplete();
        try
        {
            process.Kill();
        }
        catch (InvalidOperationException)
        {
            // The process has already exited.
        }
    }

    private async Task ReadErrors()
    {
        // Read to the end: the decoder blocks when the pipe is full.
        while (await process.StandardError.ReadLineAsync().ConfigureAwait(false) is { } line)
        {
            if (Error.Length == 0)
                Error = line.Trim();
        }
    }

    private async Task Read()
    {
        Task errors = Task.Run(ReadErrors);
        try
        {
            Stream output = process.StandardOutput.BaseStream;
            while (await free.Reader.WaitToReadAsync().ConfigureAwait(false))
            {
                byte[] frame = await free.Reader.ReadAsync().ConfigureAwait(false);
                if (await output.ReadAtLeastAsync(frame, frame.Length, throwOnEndOfStream: false).ConfigureAwait(false) < frame.Length)
                    return;
                full.Writer.TryWrite(frame);
            }
        }
        catch (Exception e) when (e is IOException or ChannelClosedException or ObjectDisposedException)
        {
            // The stream was disposed in the middle of a frame.
        }
        finally
        {
            await errors.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            full.Writer.TryComplete();
            process.Dispose();
        }
    }
}
