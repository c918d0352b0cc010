namespace Audio.Tests;

public sealed class RuleTests : AudioTest
{
    [Fact]
    public void A_group_refuses_plays_beyond_its_limit_until_one_ends()
    {
        AddInGroups(bankGroup: Group(limit: 2), ownGroup: null);
        IAudioPlayer first = Play("click");
        Play("click");
        Assert.Same(Empty.AudioPlayer, Play("click"));
        Near(2, Run(0.1f).Level(400));
        first.Stop();
        Assert.True(Play("click").IsActive);
    }

    [Theory]
    [InlineData(0, null, null, false)]
    [InlineData(0.03f, null, null, false)]
    [InlineData(0.0395f, null, null, true)]
    [InlineData(0.02f, 0f, 5f, true)]
    [InlineData(0.02f, 0f, 0.05f, false)]
    [InlineData(0.02f, 0f, null, true)]
    public void Comb_filtering_refuses_a_sound_that_has_just_started_at_the_same_place(float gap, float? firstX, float? secondX, bool passes)
    {
        AddInGroups(bankGroup: Group(limit: 0, DefaultPlaybackGroup.DefaultCombFilteringTime), ownGroup: null);
        NuvoAudio.Play("click", Place(firstX));
        if (gap > 0)
        {
            Rig.Host.Step(0.25f);
            Rig.Host.Step(gap);
        }

        Assert.Equal(passes, NuvoAudio.Play("click", Place(secondX)).Result.IsActive);
        const string Warning = "One of the plays of Audio:<color=#FFFFFF><b>click</b></color> was rejected by the [Comb Filtering Time] rule.";
        Assert.Equal(passes ? [] : [Warning], TakeLog());

        static Vector3 Place(float? x) => x == null ? Utility.GloballyPlayedPosition : new(x.Value, 0, 0);
    }

    [Fact]
    public void A_sound_can_be_played_again_from_its_own_end_callback()
    {
        AddInGroups(bankGroup: Group(limit: 1, 0.04f), ownGroup: null);
        Play("click").OnEnd(id => Play(id!));
        Near(1, Run(1.2f).LastSound, 0.03f);
    }

    [Fact]
    public void A_rule_that_is_no_override_tests_the_parents_limit_against_the_parents_own_count()
    {
        DefaultPlaybackGroup parent = Group(limit: 1), child = Group(limit: 5);
        child._maxPlayableCount._isOverride = false;
        AddInGroups(parent, child);
        Assert.True(Play("click").IsActive && Play("click").IsActive);
        Assert.True(NuvoAudio.Play("click", parent).Result.IsActive);
        Assert.False(Play("click").IsActive);
    }

    [Fact]
    public void A_group_named_by_both_bank_and_sound_falls_back_to_the_global_group()
    {
        DefaultPlaybackGroup shared = Group(limit: 1), global = Group(limit: 0, 0.04f);
        global._logCombFilteringWarning = false;
        Manager.Setting.GlobalPlaybackGroup = global;
        shared._maxPlayableCount._isOverride = false;
        shared._combFilteringTime._isOverride = false;
        AddInGroups(shared, shared);
        Assert.True(Play("click").IsActive);
        Assert.False(Play("click").IsActive);
    }

    [Fact]
    public void Groups_that_are_each_others_parent_report_the_missing_rule_and_pass()
    {
        DefaultPlaybackGroup a = Group(limit: 1), b = Group(limit: 1);
        a._maxPlayableCount._isOverride = false;
        b._maxPlayableCount._isOverride = false;
        AddInGroups(a, b);
        a.SetParent(b);
        Assert.True(Play("click").IsActive && Play("click").IsActive);
        Assert.StartsWith("Can't find a valid rule instance of Tovin.NuvoAudio.MaxPlayableCountRule,", Assert.Single(TakeLog()));
        Assert.Equal("MaxPlayableCountRule | Value: 1", a._maxPlayableCount.ToString());
    }

    [Fact]
    public void A_validator_that_throws_faults_the_play_and_loses_no_player()
    {
        AddInGroups(bankGroup: null, ownGroup: null);
        Assert.True(NuvoAudio.Play("click", new ThrowingValidator()).IsFaulted);
        AssertAllReturned();
    }

    private void AddInGroups(PlaybackGroup? bankGroup, PlaybackGroup? ownGroup)
    {
        AudioEntity click = SoundRig.Entity("click", Tone(400, 0.5f));
        click._group = ownGroup;
        Rig.AddBank("bank", bankGroup, click);
    }

    private sealed class ThrowingValidator : IPlayableValidator
    {
        public bool IsPlayable(SoundID id, Vector3 position) => true;

        public void OnGetPlayer(IAudioPlayer player) => throw new InvalidOperationException();
    }
}
