using Tovin.NuvoAudio.Tools;

namespace Audio.Tests;

public sealed class ValueTests : AudioTest
{
    [Theory]
    [InlineData(SliderType.NuvoVolume, false, 0, -80)]
    [InlineData(SliderType.NuvoVolume, false, 0.25f, -48)]
    [InlineData(SliderType.NuvoVolume, false, 0.5f, -24)]
    [InlineData(SliderType.NuvoVolume, false, 0.75f, -9)]
    [InlineData(SliderType.NuvoVolume, false, 1, 0)]
    [InlineData(SliderType.NuvoVolumeNoField, true, 0.75f, 0)]
    [InlineData(SliderType.NuvoVolume, true, 1, 20)]
    [InlineData(SliderType.Logarithmic, false, 0.5f, -40)]
    [InlineData(SliderType.Logarithmic, true, 1, 20)]
    [InlineData(SliderType.Linear, false, 0.1f, -20)]
    [InlineData(SliderType.Linear, true, 0, -60)]
    public void Slider_positions_and_volumes_convert_both_ways(SliderType type, bool boost, float position, float decibels)
    {
        float volume = Utility.SliderToVolume(type, position, boost);
        Near(decibels, volume.ToDecibel());
        Near(position, Utility.VolumeToSlider(type, volume, boost), 0.001f);
    }

    [Theory]
    [InlineData(Ease.InQuart, 0.5f, 0.0625f)]
    [InlineData(Ease.OutCubic, 0.5f, 0.875f)]
    [InlineData(Ease.InOutQuint, 0.25f, 0.015625f)]
    [InlineData(Ease.InOutQuad, 0.75f, 0.875f)]
    [InlineData(Ease.InCirc, 0.6f, 0.2f)]
    [InlineData(Ease.InOutCirc, 0.7f, 0.9f)]
    [InlineData(Ease.InOutSine, 1 / 3f, 0.25f)]
    [InlineData((Ease)99, 0.3f, 0)]
    public void Eases_follow_their_formulas(Ease ease, float t, float expected) => Near(expected, t.SetEase(ease), 1e-5f);

    [Fact]
    public void Every_ease_ends_on_its_target_when_a_frame_overshoots()
    {
        Assert.Equal(19, Enum.GetValues<Ease>().Length);
        Assert.All(Enum.GetValues<Ease>(), ease => Near(300, ease.Interpolate(22000, 300, 2.5f), 0.01f));
    }

    [Fact]
    public void A_one_shot_fade_is_used_once()
    {
        var pref = new PlaybackPreference(Add("a", Tone(400, 0.1f)));
        pref.SetNextFadeIn(0);
        Assert.False(pref.HasFadeIn(2, out _, out _));
        Assert.True(pref.HasFadeIn(2, out float fade, out _) && fade == 2);
    }

    [Fact]
    public void Ids_compare_as_ordinal_text_and_null_differs_from_empty()
    {
        Assert.NotEqual(default, SoundID.Invalid);
        Assert.Equal(("", 0), (default(SoundID).ToString(), default(SoundID).GetHashCode()));
        Assert.Equal([null, "B", "a"], new SoundID[] { "a", "B", default }.Order().Select(id => id.ID));
    }

    [Fact]
    public void Chaining_on_a_null_handle_does_nothing()
    {
        var methods = typeof(NuvoAudioChainingMethod).GetMethods().Where(method => method.IsStatic).ToArray();
        Assert.All(methods, method => Assert.Null(method.Invoke(null, new object?[method.GetParameters().Length])));

        // A public instance member of the same name would be chosen instead, and fail on null.
        IEnumerable<Type> interfaces = typeof(AudioPlayerInstanceWrapper).GetInterfaces();
        Assert.Empty(interfaces.SelectMany(type => type.GetMethods()).Select(member => member.Name).Intersect(methods.Select(method => method.Name)));
    }

    [Fact]
    public void Flag_helpers_build_and_take_apart_masks()
    {
        Assert.Equal(14, FlagsExtension.GetFlagsRange(1, 3, FlagsExtension.FlagsRangeType.Included));
        Assert.Equal(-15, FlagsExtension.GetFlagsRange(1, 3, FlagsExtension.FlagsRangeType.Excluded));
        Assert.Equal((4, -8), (FlagsExtension.GetFirstFlag(12), FlagsExtension.GetFirstFlag(-8)));
        Assert.False((NuvoAudioType.Music | NuvoAudioType.SFX).IsConcrete(checkFlags: true));
    }

    [Fact]
    public void An_endless_loop_is_cut_off_and_a_type_of_none_is_refused()
    {
        int runs = 0;
        LoopExtension.Loop(() => ++runs > 0 ? LoopExtension.Statement.Continue : LoopExtension.Statement.Break);
        NuvoAudio.SetVolume(NuvoAudioType.None, 0);
        NuvoAudio.SetPitch(NuvoAudioType.None, 2);
        Assert.Equal(10000, runs);
        Assert.Equal(["There is an infinite loop!", "SetVolume with None is meaningless", "SetPitch with None is meaningless"], TakeLog());
    }

    [Fact]
    public void A_cancelled_delay_ends_without_an_error()
    {
        using var cancellation = new CancellationTokenSource();
        Task delay = AsyncTaskExtension.DelaySeconds(1000f, cancellation.Token);
        cancellation.Cancel();
        Rig.Host.WaitUntil(() => delay.IsCompletedSuccessfully);
    }

    [Fact]
    public void Trimmed_sample_data_makes_a_new_clip()
    {
        SoundClip clip = Tone(401, 1).AudioClip!;
        SoundClip copy = AudioExtension.CreateAudioClip("copy", clip.GetSampleData(0.25f, 0.5f)!, clip.GetAudioClipSetting());
        Assert.Equal(0.25, copy.GetPreciseLength());
        Near(SoundRig.Amplitude, copy.GetSampleData()![0], 1e-4f);
        Assert.Null(clip.GetSampleData(2));
        Assert.Equal(["Can't get audio clip : 401 Hz 's sample data!"], TakeLog());
    }
}
