namespace Engine.Video;

/// <summary>A film that is being decoded from some time on.</summary>
internal sealed class DecodeSession : IDisposable
{
    public DecodeSession(Film film, double start, int width, int height)
    {
        Start = start;
        Pictures = new(film, start, width, height);
        Tracks = [.. Enumerable.Range(0, film.Tracks).Select(track => new TrackStream(film, track, start))];
    }

    /// <summary>The seconds of the film at which it begins.</summary>
    public double Start { get; }

    public PictureStream Pictures { get; }

    public TrackStream[] Tracks { get; }

    /// <summary>The number of pictures that were taken.</summary>
    public long Taken { get; set; }

    public void Dispose()
    {
        Pictures.Dispose();
        foreach (TrackStream track in Tracks)
            track.Dispose();
    }
}
