using System.ComponentModel;
using System.Diagnostics;
using Builder;

namespace Content.Pictures;

/// <summary>A short film of slowly changing colours.</summary>
public static class Film
{
    /// <summary>Makes it with the program ffmpeg, which the set-up installs.</summary>
    public static byte[] Make()
    {
        string path = Path.Combine(Path.GetTempPath(), $"{Guid.NewGuid()}.mp4");
        try
        {
            using Process made = Process.Start("ffmpeg", ["-v", "error", "-y",
                "-f", "lavfi", "-i", "gradients=size=640x360:rate=25:duration=8:speed=0.03:seed=5:n=4:c0=0x1E2544:c1=0x5AA9E6:c2=0xF2BC57:c3=0xE5636B",
                "-f", "lavfi", "-i", "sine=frequency=220:duration=8,volume=0.1", "-c:v", "mpeg4", "-q:v", "4", "-shortest", path]);
            made.WaitForExit();
            if (made.ExitCode != 0)
                throw new ContentException($"ffmpeg could not make {path}.");
        }
        catch (Win32Exception)
        {
            throw new ContentException("The program ffmpeg is missing, which makes the game's film: install it.");
        }

        byte[] film = File.ReadAllBytes(path);
        File.Delete(path);
        return film;
    }
}
