namespace Audio.Tests;

public sealed class ProxyTests : AudioTest
{
    [Fact]
    public void Disposing_a_source_proxy_restores_only_what_was_written_and_only_once()
    {
        var source = new SceneObject("source").Add<AudioEmitter>();
        var proxy = new AudioSourceProxy(source) { volume = 0.2f, loop = true };
        source.Pitch = 2;
        proxy.Dispose();
        Assert.Equal((1, false, 2), (source.Volume, source.Loop, source.Pitch));
        source.Volume = 0.5f;
        proxy.Dispose();
        Assert.Equal(0.5f, source.Volume);
    }

    [Theory]
    [InlineData(typeof(ChorusFilter))]
    [InlineData(typeof(DistortionFilter))]
    [InlineData(typeof(EchoFilter))]
    [InlineData(typeof(HighPassFilter))]
    [InlineData(typeof(LowPassFilter))]
    [InlineData(typeof(ReverbFilter))]
    public void Every_value_of_a_filter_proxy_has_its_own_property_and_moves_to_a_new_filter(Type filterType)
    {
        Component old = new SceneObject("old").Add(filterType);
        IAudioEffectModifier proxy = Utility.CreateAudioEffectProxy(old)!;
        var values = proxy.GetType().GetProperties().Where(property => property.PropertyType == typeof(float)).Index().ToArray();
        foreach (var (i, property) in values)
            property.SetValue(proxy, 100f + i);

        proxy.TransferValueTo(old.Transform);
        proxy.TransferValueTo(new SceneObject("new").Add(Utility.GetFilterTypeFromProxy(proxy)!));

        Assert.All(values, value => Assert.Equal(100f + value.Index, value.Item.GetValue(proxy)));
        values[0].Item.SetValue(proxy, 1f);
        Assert.Equal(100f, values[0].Item.GetValue(Utility.CreateAudioEffectProxy(old)));
    }

    [Fact]
    public void A_spatial_low_pass_muffles_a_distant_loop_on_every_pass()
    {
        var setting = DataObject.Create<SpatialSetting>();
        setting.HasLowPassFilter = true;
        setting.LowpassLevelCustomCurve = new(new(0, 1), new(0.5f, 0.01f));
        AddSeamless("far", 0.04f, Tone(5000, 0.2f)).SpatialSetting = setting;
        IAudioPlayer play = NuvoAudio.Play("far", new Vector3(0, 0, 60)).Result;
        Assert.Empty(Run(0.6f).Heard(5000));

        play.AddLowPassEffect().RemoveLowPassEffect().RemoveLowPassEffect();
        Assert.Equal(["Effect LowPassFilter already exists!", "No effects to remove from audio player!"], TakeLog());
        Assert.Equal([5000], Run(0.1f).Heard(5000));
    }
}
