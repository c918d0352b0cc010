namespace Tovin.NuvoAudio;

/// <summary>Turns the spectrum of one play into smoothed level bands, for visualisers.</summary>
public class SpectrumAnalyzer : StageBehaviour
{
    /// <summary>The decibels that a band rises in the attack time, or falls in the decay time.</summary>
    public const float MaxVolumeChange = 20;

    [Stored] internal SoundSource? _soundSource = null;
    [Stored] internal int _resolutionScale = 10;
    [Stored] internal Channel _channel = Channel.Left;
    [Stored] internal SpectrumWindow _windowType = SpectrumWindow.Rectangular;
    [Stored] internal Metering _metering = Metering.Peak;

    /// <summary>In milliseconds.</summary>
    [Stored] internal int _attack = 100, _decay = 1500;

    /// <summary>The difference in decibels at which a band moves at full speed; 0 for always.</summary>
    [Stored] internal int _smooth = 0;

    [Stored] internal Band[] _bands = [];

    private float[] spectrum = [];
    private float binWidth;
    private IAudioPlayer? player;

    /// <summary>Raised after the bands have been updated, in every frame in which the sound plays.</summary>
    public event Action<IReadOnlyList<Band>>? OnUpdate;

    public enum Channel
    {
        Left,
        Right,
    }

    public enum Metering
    {
        Peak,
        RMS,
        Average,
    }

    public int SpectrumSampleCount => 1 << _resolutionScale;

    public int BandCount => _bands.Length;

    public IReadOnlyList<Band> Bands => _bands;

    /// <summary>The bins of the last read, from 0 to half the output sample rate; overwritten every frame.</summary>
    public IReadOnlyList<float> Spectrum => spectrum;

    /// <summary>Analyses this play from now on. Without a call, the first play of the sound source is analysed.</summary>
    public void SetSource(IAudioPlayer? audioPlayer) => player = audioPlayer;

    protected override void OnStarted()
    {
        spectrum = new float[SpectrumSampleCount];
        binWidth = AudioOutput.SampleRate * 0.5f / SpectrumSampleCount;
    }

    protected override void OnFrame()
    {
        player ??= _soundSource.OrNull()?.CurrentPlayer;
        if (player is not { IsPlaying: true })
            return;
        player.GetSpectrumData(spectrum, (int)_channel, _windowType);
        float lowerFrequency = AudioConstant.MinFrequency, milliseconds = Utility.GetDeltaTime() * TimeExtension.SecondInMilliseconds;
        foreach (Band band in _bands)
        {
            float decibels = MoveTowards(band.DecibelVolume, Measure(lowerFrequency, band.Frequency).ToDecibel(), milliseconds);
            band.SetVolume(decibels.ToNormalizeVolume(), decibels);
            lowerFrequency = band.Frequency;
        }

        Callbacks.Run(ref OnUpdate, _bands);
    }

    private float Measure(float lowerFrequency, float upperFrequency)
    {
        int start = Math.Max(0, (int)MathF.Ceiling(lowerFrequency / binWidth));
        int end = Math.Min(spectrum.Length - 1, (int)MathF.Floor(upperFrequency / binWidth));
        float peak = 0, sum = 0, squares = 0;
        for (int bin = start; bin <= end; bin++)
        {
            peak = Math.Max(peak, spectrum[bin]);
            sum += spectrum[bin];
            squares += spectrum[bin] * spectrum[bin];
        }

        int length = Math.Max(1, end - start);
        return _metering switch
        {
            Metering.RMS => MathF.Sqrt(squares / length),
            Metering.Average => sum / length,
            _ => peak,
        };
    }

    // A falling band may pass its target by one step; the next frame's rise corrects that.
    private float MoveTowards(float current, float target, float milliseconds)
    {
        float difference = target - current;
        float speed = MaxVolumeChange * (_smooth > 0 ? Math.Clamp(difference / _smooth, -1, 1) : difference >= 0 ? 1 : -1);
        int time = difference > 0 ? _attack : _decay;
        float step = time > 0 ? speed / time * milliseconds : float.MaxValue;
        return Math.Abs(difference) > step ? current + step : target;
    }

    [Stored]
    public class Band
    {
        /// <summary>The upper edge in hertz. The lower edge is the previous band's upper edge, or 10 Hz.</summary>
        public float Frequency;

        [Stored] internal float _weighted = 0;

        /// <summary>The level as a linear gain.</summary>
        public float Amplitube { get; private set; } = AudioConstant.MinVolume;

        public float DecibelVolume { get; private set; } = AudioConstant.MinDecibelVolume;

        public void SetVolume(float amp, float dB)
        {
            Amplitube = amp;
            DecibelVolume = dB;
        }

        public static class NameOf
        {
            public const string Weighted = nameof(_weighted);
        }
    }

    public static class NameOf
    {
        public const string SoundSource = nameof(_soundSource);
        public const string ResolutionScale = nameof(_resolutionScale);
        public const string Channel = nameof(_channel);
        public const string WindowType = nameof(_windowType);
        public const string Bands = nameof(_bands);
        public const string Metering = nameof(_metering);
        public const string Attack = nameof(_attack);
        public const string Decay = nameof(_decay);
        public const string Smooth = nameof(_smooth);
    }
}
