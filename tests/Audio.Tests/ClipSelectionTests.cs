namespace Audio.Tests;

public sealed class ClipSelectionTests : AudioTest
{
    [Fact]
    public void A_sequence_is_heard_in_order_counts_clip_lookups_and_can_be_reset()
    {
        AddClips(MulticlipsPlayMode.Sequence, 0, 0, 0);
        Assert.Equal([400, 800, 1200, 400], Enumerable.Range(0, 4).Select(_ => HeardTone(Play("sound"))));
        Assert.Equal("800 Hz", new SoundID("sound").GetAudioClip()!.Name);
        Assert.Equal(1200, HeardTone(Play("sound")));
        HeardTone(Play("sound"));
        NuvoAudio.ResetSequence("sound");
        Assert.Equal(400, HeardTone(Play("sound")));
    }

    [Theory]
    [InlineData(-5, 400)]
    [InlineData(40, 800)]
    [InlineData(50, 800)]
    [InlineData(100, 1200)]
    public void The_velocity_selects_the_last_clip_whose_threshold_it_reaches(int velocity, int tone)
    {
        AddClips(MulticlipsPlayMode.Velocity, 0, 40, 80);
        Assert.Equal(tone, HeardTone(Play("sound").SetVelocity(velocity)));
    }

    [Theory]
    [InlineData(new[] { 1, 0, 3 }, new[] { 0.25f, 0, 0.75f })]
    [InlineData(new[] { 0, 0 }, new[] { 0.5f, 0.5f })]
    public void Random_clips_are_drawn_by_weight(int[] weights, float[] shares)
    {
        int[] picks = Pick(AddClips(MulticlipsPlayMode.Random, weights), 4000);
        for (int i = 0; i < shares.Length; i++)
            Near(shares[i], picks.Count(pick => pick == i) / 4000f, shares[i] == 0 ? 0 : 0.03f);
    }

    [Fact]
    public void A_shuffle_plays_every_clip_once_per_cycle_and_never_twice_in_a_row()
    {
        int[] picks = Pick(AddClips(MulticlipsPlayMode.Shuffle, 0, 0, 0, 0), 2000);
        Assert.All(picks.Chunk(4), cycle => Assert.Equal([0, 1, 2, 3], cycle.Order()));
        Assert.DoesNotContain(picks.Zip(picks.Skip(1)), pair => pair.First == pair.Second);
    }

    [Fact]
    public void Entries_without_a_clip_hold_a_sequence_and_are_skipped_by_a_shuffle()
    {
        AudioEntity entity = AddClips(MulticlipsPlayMode.Sequence, 0, 0, 0);
        entity.Clips![1].AudioClip = null;
        Assert.Equal([0, 0, 0], Pick(entity, 3));
        entity.MulticlipsPlayMode = MulticlipsPlayMode.Shuffle;
        Assert.All(Pick(entity, 20).Chunk(2), cycle => Assert.Equal([0, 2], cycle.Order()));
        entity.Clips = [new(), new()];
        Assert.Null(entity.PickNewClip());
    }

    [Fact]
    public void A_missing_stage_throws_and_a_velocity_on_another_mode_is_logged()
    {
        AddClips(MulticlipsPlayMode.Chained, 0, 0);
        var error = Assert.Throws<IndexOutOfRangeException>(() => new SoundID("sound").GetAudioClip(PlaybackStage.End));
        Assert.Equal("There's no clip for Chained Play Mode Stage:<b>End</b>", error.Message);
        Play("sound").SetVelocity(3);
        Assert.Equal(["Cannot set velocity on [sound] because it's not using VelocityPlayMode. (current : Chained)"], TakeLog());
    }

    [Fact]
    public void Only_the_flagged_value_is_spread_by_half_its_range_each_way()
    {
        AudioEntity entity = AddClips(MulticlipsPlayMode.Single, 0);
        entity.RandomFlags = RandomFlag.Volume;
        entity.VolumeRandomRange = 0.2f;
        entity.PitchRandomRange = 1;
        float[] volumes = [.. Enumerable.Range(0, 500).Select(_ => entity.GetMasterVolume())];
        Near(0.9f, volumes.Min(), 0.005f);
        Near(1.1f, volumes.Max(), 0.005f);
        Assert.Equal(1, entity.GetPitch());
    }

    private static int[] Pick(AudioEntity entity, int times) =>
        [.. Enumerable.Range(0, times).Select(_ => entity.PickNewClip(0, out int index) == entity.Clips![index] ? index : -1)];

    private AudioEntity AddClips(MulticlipsPlayMode mode, params int[] weights)
    {
        AudioEntity entity = Add("sound", mode, [.. weights.Select((_, i) => Tone(400 * (i + 1), 0.06f))]);
        for (int i = 0; i < weights.Length; i++)
            entity.Clips![i].Weight = weights[i];
        return entity;
    }

    private int HeardTone(IAudioPlayer play)
    {
        Assert.True(play.IsActive);
        return Assert.Single(Run(0.1f).Heard(400, 800, 1200));
    }
}
