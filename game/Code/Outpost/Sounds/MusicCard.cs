using Engine.Application;
using Tovin.Extension;
using Tovin.NuvoAudio;
using Tovin.NuvoAudio.Runtime;

namespace Outpost;

/// <summary>A seamless and a chained piece, the transition between them, and the spectrum of the one that plays.</summary>
internal sealed class MusicCard : StageBehaviour
{
    private const float TransitionTime = 1.5f, QuietestDecibels = -66, LoudestDecibels = -12, MinBarShare = 0.03f;

    private static readonly (Transition Kind, string Text)[] transitions =
    [
        (Transition.CrossFade, "Cross-fade"), (Transition.Default, "Fade out, then in"), (Transition.OnlyFadeOut, "Fade out only"),
        (Transition.OnlyFadeIn, "Fade in only"), (Transition.Immediate, "Cut"),
    ];

    private readonly List<Box> bars = [];
    private SpectrumAnalyzer analyzer = null!;
    private Label status = null!, transitionLabel = null!;
    private int transition;

    public void Build(Stack card)
    {
        Stack buttons = card.Row();
        buttons.Button("Harp", () => Play("harp").Forget()).Growing();
        buttons.Button("March", () => Play("march").Forget()).Growing();
        buttons.Button("Stop", () => NuvoAudio.Stop(NuvoAudioType.Music), Look.Red).Growing();
        transitionLabel = card.Button("Transition", () => SelectTransition(transition + 1), Look.Blue).SceneObject.GetBelow<Label>()!;
        SelectTransition(0);
        BuildSpectrum(card);
        status = card.Text("", Look.SmallSize, Look.QuietText);
        ShowMusic(null);
        NuvoAudio.OnBGMChanged += ShowMusic;
    }

    protected override void OnDestroyed() => NuvoAudio.OnBGMChanged -= ShowMusic;

    private async Task Play(SoundID id) => (await GameSounds.Play(id, this)).AsBGM().SetTransition(transitions[transition].Kind, TransitionTime);

    private void SelectTransition(int index)
    {
        transition = index % transitions.Length;
        transitionLabel.Text = "Transition: " + transitions[transition].Text;
    }

    private void BuildSpectrum(Stack card)
    {
        var well = card.Fill<Box>("Spectrum").Growing(minHeight: 100);
        well.Color = Look.Well;
        well.Round = Look.LowRound;
        UiRectangle plot = well.Fill<UiRectangle>("Plot");
        plot.SizeDifference = new(-Look.Gap, -Look.Gap);
        analyzer = Clone(Library.Template("spectrum")!, plot.Transform).Get<SpectrumAnalyzer>()!;
        analyzer.OnUpdate += ShowBands;
        for (int i = 0; i < analyzer.BandCount; i++)
        {
            var bar = plot.Fill<Box>("Band");
            bar.Color = Look.Gold;
            bar.Foot = Look.DeepGold;
            bar.Round = 4;
            bar.Rectangle.AnchorMin = new((i + 0.12f) / analyzer.BandCount, 0);
            bars.Add(bar);
        }
    }

    private void ShowMusic(IAudioPlayer? music)
    {
        analyzer.SetSource(music);
        status.Text = music?.ID.ID switch
        {
            "harp" => "The harp loops without a seam.",
            "march" => "The march has an intro, a loop, and an ending for when it is stopped.",
            _ => "No music is playing.",
        };
        for (int i = 0; i < bars.Count; i++)
            ShowBand(i, QuietestDecibels);
    }

    private void ShowBands(IReadOnlyList<SpectrumAnalyzer.Band> bands)
    {
        float gain = MixerGain();
        for (int i = 0; i < bands.Count; i++)
            ShowBand(i, bands[i].DecibelVolume + gain);
    }

    /// <summary>What volumes, fades and ducking add to the music, in decibels. The analyser hears it before the mixer.</summary>
    private static float MixerGain()
    {
        SoundManager sounds = SoundManager.Instance;
        AudioPlayer? music = sounds.GetCurrentAudioPlayers().LastOrDefault(static player => player is { IsActive: true, IsBGM: true });
        return Level(music?.VolumeParaName) + Math.Max(Level("Main"), Level("Main_Dominated")) + Level("Master");

        float Level(string? parameter) => sounds.AudioMixer.SafeGetFloat(parameter, out float decibels) ? decibels : 0;
    }

    private void ShowBand(int index, float decibels)
    {
        float share = (decibels - QuietestDecibels) / (LoudestDecibels - QuietestDecibels);
        bars[index].Rectangle.AnchorMax = new((index + 0.88f) / bars.Count, Math.Clamp(share, MinBarShare, 1));
    }
}
