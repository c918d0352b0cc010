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
            throw new InvalidDataException($"{path} is no film that can be played: {text.TrimEnd().Split('\n')[^1]}");
        Match rate = RateForm().Match(size.Groups["rest"].Value), length = LengthForm().Match(text);
        return new(path, Number(size.Groups["width"]), Number(size.Groups["height"]),
            rate.Success ? double.Parse(rate.Groups["rate"].Value, CultureInfo.InvariantCulture) : 25,
            length.Success ? TimeSpan.Parse(length.Groups["length"].Value, CultureInfo.InvariantCulture).TotalSeconds : 0,
            TrackForm().Count(text));
    }

    /// <summary>Starts the program; what it writes comes through its standard output.</summary>
    public static Process Start(IEnumerable<string> arguments)
    {
        string own = Folders.Program + (OperatingSystem.IsWindows() ? "/ffmpeg.exe" : "/ffmpeg");
        string program = Environment.GetEnvironmentVariable("FFMPEG") is { Length: > 0 } set ? set : File.Exists(own) ? own : "ffmpeg";
        try
        {
            return Process.Start(new ProcessStartInfo(program, ["-hide_banner", "-nostdin", .. arguments])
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

    private static int Number(Group group) => int.Parse(group.Value, CultureInfo.InvariantCulture);

    [GeneratedRegex(@"Stream #.*: Video: .*?, (?<width>\d{2,})x(?<height>\d{2,})(?<rest>.*)")]
    private static partial Regex SizeForm();

    [GeneratedRegex(@"(?<rate>[\d.]+) (fps|tbr)")]
    private static partial Regex RateForm();

    [GeneratedRegex(@"Duration: (?<length>[\d:.]+)")]
    private static partial Regex LengthForm();

    [GeneratedRegex("Stream #.*: Audio: ")]
    private static partial Regex TrackForm();
}
