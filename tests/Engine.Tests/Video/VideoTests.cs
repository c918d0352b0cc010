using System.Diagnostics;
using Engine.Application;
using Engine.Audio;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Scene;
using Engine.Video;

namespace Engine.Tests.Video;

public sealed class VideoTests
{
    /// <summary>Encodes ten frames a second, blue above red, with a sine tone.</summary>
    private static string EncodeVideo(float seconds = 0.5f, float silence = 0)
    {
        string path = Folders.Temporary + "/a video.mp4";
        using Process made = Process.Start("ffmpeg", ["-v", "error",
            "-f", "lavfi", "-i", $"color=red:size=64x48:rate=10:duration={seconds},drawbox=color=blue:height=24:thickness=fill",
            "-itsoffset", $"{silence}", "-f", "lavfi", "-i", $"sine=frequency=1000:duration={seconds - silence}", "-c:v", "mpeg4", "-q:v", "1", path]);
        made.WaitForExit();
        return path;
    }

    private static (VideoPlayer Player, List<string> Seen) Make(string path)
    {
        VideoPlayer player = new SceneObject("video").Add<VideoPlayer>();
        var seen = new List<string>();
        player.Prepared.Add(_ => seen.Add("prepared"));
        player.EndReached.Add(_ => seen.Add("end"));
        player.Failed.Add((_, why) => seen.Add(why));
        player.Source = path;
        return (player, seen);
    }

    [Fact]
    public void Frames_are_written_to_the_target_and_EndReached_is_raised()
    {
        using var host = new HeadlessHost();
        var (player, seen) = Make(EncodeVideo());
        player.Prepare();
        Assert.False(player.IsPrepared);
        host.WaitUntil(() => player.IsPrepared);
        Assert.Equal(["prepared"], seen);
        Assert.Equal((1, -1L, false), (player.TrackCount, player.Frame, player.IsPlaying));
        player.Target = new TargetTexture(32, 24);
        player.Play();
        host.WaitUntil(() => player.Frame >= 0);
        Color below = player.Target.Sample(0.5f, 0.2f), above = player.Target.Sample(0.5f, 0.8f);
        Assert.True(below.R > 0.8f && below.B < 0.2f && above.B > 0.8f && above.R < 0.2f);
        host.WaitUntil(() => !player.IsPlaying);
        Assert.Equal(["prepared", "end"], seen);
        Assert.Equal(4, player.Frame);

        player.Loop = true;
        player.Play();
        // On a busy machine the audio decoder can miss a whole loop.
        host.WaitUntil(() => host.Sound.Any(sample => sample > 0.05f));
        host.WaitUntil(() => seen.Count >= 4);
        Assert.True(player.IsPlaying);
        player.Source = null;
        Assert.Equal((false, -1L), (player.IsPrepared, player.Frame));
    }

    [Fact]
    public void The_sound_begins_when_it_is_due_and_the_picture_catches_up_with_it_after_long_frames()
    {
        using var host = new HeadlessHost();
        var (player, _) = Make(EncodeVideo(seconds: 4, silence: 2));
        player.Target = new TargetTexture(32, 24);
        player.Play();
        host.WaitUntil(() => player.Frame >= 0);
        double start = AudioOutput.Clock;
        // Each is longer than the frames that are decoded ahead.
        host.Step(0.8f, 2);
        host.WaitUntil(() => host.Sound.Any(static sample => sample > 0.01f));
        Assert.Equal(start + 2, AudioOutput.Clock, 0.3);
        host.WaitUntil(() => !player.IsPlaying);
        Assert.Equal(start + 4, AudioOutput.Clock, 0.5);
    }

    [Fact]
    public void A_damaged_video_plays_as_far_as_possible_and_warns_once()
    {
        using var host = new HeadlessHost();
        string path = EncodeVideo();
        byte[] file = File.ReadAllBytes(path);
        // A duration of weeks in the movie header, and a broken last frame.
        file[file.AsSpan().LastIndexOf("mvhd"u8) + 20] = 0x7F;
        file.AsSpan(file.AsSpan().LastIndexOf<byte>([0, 0, 1, 0xB6]), 8).Clear();
        File.WriteAllBytes(path, file);
        var (player, seen) = Make(path);
        player.Target = new TargetTexture(32, 24);
        player.Loop = true;
        player.Play();
        // Each pass starts ffmpeg anew, so each gets its own timeout.
        for (int pass = 1; pass <= 2; pass++)
            host.WaitUntil(() => seen.Count > pass || !player.IsPlaying);
        Assert.Equal(["prepared", "end", "end"], seen);
        Assert.Contains("is damaged", Assert.Single(host.Entries).Text);
    }

    [Fact]
    public void A_false_frame_rate_does_not_hold_a_frame_beyond_the_duration()
    {
        using var host = new HeadlessHost();
        string path = EncodeVideo();
        byte[] file = File.ReadAllBytes(path);
        // Half an hour per frame in the table of frame times.
        file[file.AsSpan().IndexOf("stts"u8) + 16] = 1;
        File.WriteAllBytes(path, file);
        var (player, seen) = Make(path);
        player.Target = new TargetTexture(32, 24);
        player.Play();
        host.WaitUntil(() => player.Frame >= 0);
        host.WaitUntil(() => !player.IsPlaying);
        Assert.Equal(["prepared", "end"], seen);
    }

    [Fact]
    public void A_broken_or_missing_file_or_missing_ffmpeg_raises_Failed()
    {
        using var host = new HeadlessHost();
        string broken = Folders.Temporary + "/broken.mp4";
        File.WriteAllText(broken, "not a video");
        foreach (string path in new[] { broken, Folders.Temporary + "/none.mp4" })
        {
            var (player, seen) = Make(path);
            player.Play();
            host.WaitUntil(() => seen.Count > 0);
            Assert.Contains(path, Assert.Single(seen));
            Assert.False(player.IsPlaying);
        }

        Environment.SetEnvironmentVariable("FFMPEG", "/no/such/program");
        try
        {
            var (player, seen) = Make(broken);
            player.Prepare();
            host.WaitUntil(() => seen.Count > 0);
            Assert.StartsWith("ffmpeg is missing", Assert.Single(seen));
        }
        finally
        {
            Environment.SetEnvironmentVariable("FFMPEG", null);
        }
    }
}
