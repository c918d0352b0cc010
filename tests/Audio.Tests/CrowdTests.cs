namespace Audio.Tests;

/// <summary>More sounds than are audible at once.</summary>
public sealed class CrowdTests() : AudioTest(tracks: 96)
{
    private const int Crowd = 70;

    [Fact]
    public void A_sound_does_not_drop_out_while_others_start_and_end()
    {
        Add("tone", Tone(400, 9));
        Add("silence", Tone(0, 9));
        Add("short silence", Tone(0, 0.05f));
        PlayMany("silence", Crowd / 2);
        Play("tone");
        Run(Frame);
        PlayMany("silence", Crowd / 2);
        for (int i = 0; i < 50; i++)
        {
            PlayMany("short silence", i % 5);
            Run(Frame * 2);
        }

        Assert.Equal(SoundRig.Amplitude, Everything.QuietestPeak(), 0.01f);
    }

    [Fact]
    public void A_loud_sound_is_heard_among_many_quiet_ones()
    {
        Add("tone", Tone(400, 9));
        Add("murmur", Tone(800, 9)).MasterVolume = 0.001f;
        PlayMany("murmur", Crowd);
        Run(Frame);
        Play("tone");
        Near(1, SettledLevel(400));
    }

    private static void PlayMany(string id, int count)
    {
        for (int i = 0; i < count; i++)
            Play(id);
    }
}
