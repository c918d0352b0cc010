using Engine.Application;
using Engine.Text;
using Tovin.NuvoAudio;

namespace Outpost;

/// <summary>Random clips under a playback limit, ducking, a mixer effect, and a sound that moves past the listener.</summary>
internal sealed class EffectCard : StageBehaviour
{
    private const float RoadLength = 24, RoadDistance = 3, SleighSpeed = 0.6f, MarkerSize = 24, WallCutoff = 500;

    private Label status = null!;
    private Toggle sleighSwitch = null!;
    private Box marker = null!;
    private Transform sleigh = null!;
    private IAudioPlayer? sleighSound;
    private float travelled;

    public void Build(Stack card)
    {
        Stack buttons = card.Row();
        buttons.Button("Chime", () => Play("chime", "One of four chimes, shuffled.", "Refused: three chimes are already ringing.").Forget()).Growing();
        buttons.Button("Drum", () => Play("drum", "One of two drums, at a random pitch.", "Refused: too soon after the last beat.").Forget()).Growing();
        buttons.Button("Horn", () => BlowHorn().Forget()).Growing();
        status = card.Text("Play the horn over the music to hear it ducked.", Look.SmallSize, Look.QuietText);
        Stack switches = card.Row();
        switches.Switch("Behind a wall", isOn: false, SetWall).Growing();
        sleighSwitch = switches.Switch("A sleigh passes", isOn: false, isOn => SetSleigh(isOn).Forget()).Growing();
        BuildRoad(card);
        sleigh = new SceneObject("Sleigh").Transform;
        MoveSleigh();
    }

    protected override void OnFrame()
    {
        marker.Color = sleighSwitch.IsOn ? Look.Green : Look.QuietText;
        if (!sleighSwitch.IsOn)
            return;
        travelled += Time.Delta * SleighSpeed;
        MoveSleigh();
    }

    protected override void OnDestroyed() => Destroy(sleigh.SceneObject);

    private static void SetWall(bool isOn) =>
        NuvoAudio.SetEffect(isOn ? Effect.LowPass(WallCutoff, NuvoAdvice.FadeTime_Quick) : Effect.ResetLowPass(NuvoAdvice.FadeTime_Quick));

    private void BuildRoad(Stack card)
    {
        var map = card.Fill<Box>("Road").Growing(minHeight: 100);
        map.Color = Look.Well;
        map.Round = Look.LowRound;
        UiRectangle area = map.Fill<UiRectangle>("Area");
        area.SizeDifference = new(-2 * Look.Inset, -Look.Gap);
        area.Text("left", Look.SmallSize, Look.QuietText, TextAnchor.LowerLeft);
        area.Text("you", Look.SmallSize, Look.Text, TextAnchor.LowerCenter);
        area.Text("right", Look.SmallSize, Look.QuietText, TextAnchor.LowerRight);
        marker = area.Fill<Box>("Sleigh");
        marker.Round = MarkerSize / 2;
        marker.Rectangle.SizeDifference = new(MarkerSize, MarkerSize);
    }

    private async Task<IAudioPlayer> Play(SoundID id, string played, string refused)
    {
        IAudioPlayer play = await GameSounds.Play(id, this);
        if (this != null)
            status.Text = play.IsActive ? played : refused;
        return play;
    }

    private async Task BlowHorn()
    {
        IAudioPlayer horn = await Play("horn", "The horn ducks all other sounds while it plays.", "Refused: the horn is still sounding.");
        horn.AsDominator().QuietOthers(0.2f, new Fading(0.25f, 1, EffectType.Volume));
    }

    private async Task SetSleigh(bool isOn)
    {
        IAudioPlayer? play = isOn ? await GameSounds.Play("sleigh", this, sleigh) : null;
        if (sleighSound is { IsActive: true })
            sleighSound.Stop(NuvoAdvice.FadeTime_Quick);
        sleighSound = play;
        // Switched off again while the bank was loading.
        if (play is { IsActive: true } && !sleighSwitch.IsOn)
            play.Stop();
    }

    // The panel has no camera, so the listener is at the origin.
    private void MoveSleigh()
    {
        float place = MathF.Sin(travelled) / 2;
        sleigh.Position = new(place * RoadLength, 0, RoadDistance);
        marker.Rectangle.AnchorMin = new(0.5f + place, 0.75f);
        marker.Rectangle.AnchorMax = marker.Rectangle.AnchorMin;
    }
}
