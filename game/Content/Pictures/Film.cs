namespace Content.Pictures;

/// <summary>Generates a short video of slowly changing colours.</summary>
public static class Film
{
    public static byte[] Make() => Ffmpeg.Run(".mp4", [
        "-f", "lavfi", "-i", "gradients=size=640x360:rate=25:duration=8:speed=0.03:seed=5:n=4:c0=0x1E2544:c1=0x5AA9E6:c2=0xF2BC57:c3=0xE5636B",
        "-f", "lavfi", "-i", "sine=frequency=220:duration=8,volume=0.1", "-c:v", "mpeg4", "-q:v", "4", "-shortest"]);
}
