/*
 * Runs ffmpeg on bytes piped to its standard input and returns the file that it wrote, by way of a
 * uniquely named temporary file that is deleted whether the run succeeds or fails.
 */
using System.ComponentModel;
using System.Diagnostics;
using Builder;

namespace Content;

/// <summary>Runs ffmpeg, which the set-up installs.</summary>
internal static class Ffmpeg
{
    /// <summary>Returns the output file, whose extension selects its format.</summary>
    /// <param name="input">What the arguments read from "pipe:0".</param>
    public static byte[] Run(string extension, string[] arguments, ReadOnlySpan<byte> input = default)
    {
        string path = Path.Combine(Path.GetTempPath(), Guid.NewGuid() + extension);
        try
        {
            using Process process = Process.Start(new ProcessStartInfo("ffmpeg", ["-v", "error", "-y", .. arguments, path]) { RedirectStandardInput = true })!;
            process.StandardInput.BaseStream.Write(input);
            // Closing the pipe tells ffmpeg that its input has ended; otherwise it could wait for
            // more, and WaitForExit would not return.
            process.StandardInput.Close();
            process.WaitForExit();
            return process.ExitCode == 0 ? File.ReadAllBytes(path) : throw new ContentException($"ffmpeg could not make {path}.");
        }
        catch (Win32Exception)
        {
            throw new ContentException("The program ffmpeg is missing, which encodes the game's music: install it.");
        }
        finally
        {
            // Delete does nothing when ffmpeg failed before creating the file.
            File.Delete(path);
        }
    }
}
