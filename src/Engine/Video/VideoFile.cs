using System.ComponentModel;
using System.Diagnostics;
using System.Globalization;
using System.Text.RegularExpressions;
using Engine.Application;

namespace Engine.Video;

/// <summary>The properties of a video file, as ffmpeg reports them.</summary>
/// <param name="Rate">Frames per second.</param>
/// <param name="Seconds">The duration; 0 when the file doesn't state it.</param>
/// <param name="Tracks">The number of audio tracks.</param>
internal sealed partial record VideoFile(string Path, int Width, int Height, double Rate, double Seconds, int Tracks)
{
    private const int MaxPixels = 8192 * 4320;
    private const double DefaultRate = 25;

    /// <summary>Probes a file with ffmpeg, on any thread. Throws with a readable message when it can't be played.</summary>
    public static async Task<VideoFile> Open(string path)
    {
        if (!File.Exists(path))
            throw new FileNotFoundException($"The video {path} does not exist.");
        using Process process = Start(["-i", "file:" + path]);
        process.StandardOutput.Close();
        string text = await process.StandardError.ReadToEndAsync().ConfigureAwait(false);
        await process.WaitForExitAsync().ConfigureAwait(false);
        Match size = SizePattern().Match(text);
        if (!size.Success)
        {
            // When ffmpeg could open the file, its last line only complains that no output was given.
            string reason = text.Contains("Input #0") ? "It has no readable video stream." : text.TrimEnd().Split('\n')[^1];
            throw new InvalidDataException($"{path} is not a playable video: {reason}");
        }

        double width = Number(size.Groups["width"]), height = Number(size.Groups["height"]);
        if (width * height > MaxPixels)
            throw new InvalidDataException($"{path} is not a playable video: {width} × {height} is too large.");
        double rate = Number(RatePattern().Match(size.Groups["rest"].Value).Groups["rate"]);
        GroupCollection length = DurationPattern().Match(text).Groups;
        double seconds = Number(length["hours"]) * 3600 + Number(length["minutes"]) * 60 + Number(length["seconds"]);
        // A damaged file can state a rate at which one frame lasts far longer than the whole video.
        bool isPlausible = rate > 0 && (seconds == 0 || 1 / rate <= seconds + 1);
        return new(path, (int)width, (int)height, isPlausible ? rate : DefaultRate, seconds, AudioTrackPattern().Count(text));
    }

    /// <summary>Starts ffmpeg with its standard output and error redirected. The caller disposes the process.</summary>
    public static Process Start(IEnumerable<string> arguments)
    {
        string own = Folders.Program + (OperatingSystem.IsWindows() ? "/ffmpeg.exe" : "/ffmpeg");
        string program = Environment.GetEnvironmentVariable("FFMPEG") is { Length: > 0 } set ? set : File.Exists(own) ? own : "ffmpeg";
        try
        {
            return Process.Start(new ProcessStartInfo(program, ["-hide_banner", "-nostdin", "-max_pixels", $"{MaxPixels}", .. arguments])
            {
                RedirectStandardOutput = true,
                RedirectStandardError = true,
                UseShellExecute = false,
                CreateNoWindow = true,
            })!;
        }
        catch (Win32Exception e)
        {
            throw new FileNotFoundException("ffmpeg is missing: install it, put it beside the program, or name it in the environment variable FFMPEG.", e);
        }
    }

    private static double Number(Group group) => double.TryParse(group.Value, CultureInfo.InvariantCulture, out double number) ? number : 0;

    [GeneratedRegex(@"Stream #.*: Video: .*?, (?<width>\d{2,})x(?<height>\d{2,})(?<rest>.*)")]
    private static partial Regex SizePattern();

    [GeneratedRegex(@"(?<rate>[\d.]+) (fps|tbr)")]
    private static partial Regex RatePattern();

    [GeneratedRegex(@"Duration: (?<hours>\d+):(?<minutes>\d+):(?<seconds>[\d.]+)")]
    private static partial Regex DurationPattern();

    [GeneratedRegex("Stream #.*: Audio: ")]
    private static partial Regex AudioTrackPattern();
}
