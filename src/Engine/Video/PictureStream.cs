using System.Diagnostics;
using System.Globalization;
using System.Threading.Channels;

namespace Engine.Video;

/// <summary>The pictures of a film from some time on, decoded a little ahead. Its arrays go round.</summary>
internal sealed class PictureStream : IDisposable
{
    private const int Ahead = 4;

    private readonly Channel<byte[]> free = Channel.CreateUnbounded<byte[]>(), full = Channel.CreateUnbounded<byte[]>();
    private readonly Process process;

    public PictureStream(Film film, double seconds, int width, int height)
    {
        (Width, Height) = (width, height);
        process = Film.Start(["-v", "error", "-ss", seconds.ToString(CultureInfo.InvariantCulture), "-i", "file:" + film.Path, "-map", "0:v:0",
            "-vf", $"scale={width}:{height},vflip", "-r", film.Rate.ToString(CultureInfo.InvariantCulture), "-pix_fmt", "rgba", "-f", "rawvideo", "-"]);
        for (int i = 0; i < Ahead; i++)
            free.Writer.TryWrite(new byte[width * height * 4]);
        Task.Run(Read);
        Task.Run(async () => Error = (await process.StandardError.ReadToEndAsync().ConfigureAwait(false)).Trim());
    }

    public int Width { get; }
    public int Height { get; }

    /// <summary>What the decoder complained about.</summary>
    public string Error { get; private set; } = "";

    /// <summary>Whether the last picture was taken.</summary>
    public bool IsOver => full.Reader.Completion.IsCompleted;

    /// <summary>The next picture, the bottom row first, if it is there already.</summary>
    public bool TryTake([NotNullWhen(true)] out byte[]? picture) => full.Reader.TryRead(out picture);

    public void GiveBack(byte[] picture) => free.Writer.TryWrite(picture);

    public void Dispose()
    {
        free.Writer.TryComplete();
        try
        {
            process.Kill();
        }
        catch (InvalidOperationException)
        {
            // It has ended by itself.
        }
    }

    private async Task Read()
    {
        try
        {
            Stream pictures = process.StandardOutput.BaseStream;
            while (await free.Reader.WaitToReadAsync().ConfigureAwait(false))
            {
                byte[] picture = await free.Reader.ReadAsync().ConfigureAwait(false);
                if (await pictures.ReadAtLeastAsync(picture, picture.Length, throwOnEndOfStream: false).ConfigureAwait(false) < picture.Length)
                    return;
                full.Writer.TryWrite(picture);
            }
        }
        catch (Exception e) when (e is IOException or ChannelClosedException or ObjectDisposedException)
        {
            // Given up in the middle of a picture.
        }
        finally
        {
            full.Writer.TryComplete();
            process.Dispose();
        }
    }
}
