using System.ComponentModel;
using System.Diagnostics;
using System.Globalization;
using System.Text.RegularExpressions;
using Engine.Application;

namespace Engine.Video;

/// <summary>What is known of a film file. The program ffmpeg reads it.</summary>
/// <param name="Path">Where it is.</param>
/// <param name="Width">The width of its pictures.</param>
/// <param name="Height">The height of its pictures.</param>
/// <param name="Rate">Pictures a second.</param>
/// <param name="Seconds">Its length; 0 when the file doesn't say.</param>
/// <param name="Tracks">The number of its sound tracks.</param>
internal sealed partial record Film(string Path, int Width, int Height, double Rate, double Seconds, int Tracks)
{
    private const int MaxPixels = 8192 * 4320;
    private const double DefaultRate = 25;

    /// <summary>Looks at a file; throws with a message for people when it can't be played. On any thread.</summary>
    public static async Task<Film> Open(string path)
    {
        if (!File.Exists(path))
            throw new FileNotFoundException($"There is no film {path}.");
        using Process process = Start(["-i", "file:" + path]);
        process.StandardOutput.Close();
        string text = await process.StandardError.ReadToEndAsync().ConfigureAwait(false);
        await process.WaitForExitAsync().ConfigureAwait(false);
        Match size = SizeForm().Match(text);
        if (!size.Success)
        {
            // After a file that it could open, the last line only says that no output was named.
            string reason = text.Contains("Input #0") ? "It has no readable video stream." : text.TrimEnd().Split('\n')[^1];
            throw new InvalidDataException($"{path} is no film that can be played: {reason}");
        }

        double width = Number(size.Groups["width"]), height = Number(size.Groups["height"]);
        if (width * height > MaxPixels)
            throw new InvalidDataException($"{path} is no film that can be played: {width} × {height} is too large.");
        double rate = Number(RateForm().Match(size.Groups["rest"].Value).Groups["rate"]);
        GroupCollection length = LengthForm().Match(text).Groups;
        double seconds = Number(length["hours"]) * 3600 + Number(length["minutes"]) * 60 + Number(length["seconds"]);
        return new(path, (int)width, (int)height, rate > 0 ? rate : DefaultRate, seconds, TrackForm().Count(text));
    }

    /// <summary>Starts the program; what it writes comes through its standard output.</summary>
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
    private static partial Regex SizeForm();

    [GeneratedRegex(@"(?<rate>[\d.]+) (fps|tbr)")]
    private static partial Regex RateForm();

    [GeneratedRegex(@"Duration: (?<hours>\d+):(?<minutes>\d+):(?<seconds>[\d.]+)")]
    private static partial Regex LengthForm();

    [GeneratedRegex("Stream #.*: Audio: ")]
    private static partial Regex TrackForm();
}
