/*
 * Builds a panel for trying out the audio manager. Build only starts the routine Open, which waits
 * for the manager and then adds the cards for music, effects, banks and volumes. ShowBanks keeps
 * running beside them and polls the state of each bank. Volumes and effects are set in the manager
 * itself and would outlast the panel, so OnDestroyed resets them.
 */
using System.Collections;
using Engine.Application;
using Engine.Text;
using Tovin.NuvoAudio;
using Tovin.NuvoAudio.Data;
using Tovin.NuvoAudio.Runtime;
using Tovin.NuvoAudio.Tools;

namespace Outpost;

/// <summary>The audio manager: music, effects, volumes by type, and the banks that are loaded for them.</summary>
public sealed class SoundPanel : Panel, IToured
{
    private const float StartTimeout = 10, BankRefreshTime = 0.2f;

    private static readonly (string Title, NuvoAudioType Type)[] volumes =
        [("Master", NuvoAudioType.All), ("Music", NuvoAudioType.Music), ("Effects", NuvoAudioType.SFX), ("Ambience", NuvoAudioType.Ambience)];

    private Routine? opening;

    public override void Build(Stack body) => opening = StartRoutine(Open(body));

    IEnumerator IToured.Tour()
    {
        // The toggles and buttons exist only after Open has built the cards.
        yield return opening;
        foreach (Toggle toggle in SceneObject.GetAllBelow<Toggle>())
            toggle.IsOn = true;
        foreach (string title in (string[])["Harp", "March", "Chime", "Drum", "Horn"])
        {
            // Finds buttons by name, and the sound has the same name in lower case: Harp plays
            // harp. A renamed button or sound breaks the tour.
            Array.Find(SceneObject.GetAllBelow<Button>(), button => button.Name == title)!.Clicked.Invoke();
            yield return Wait.Until(() => NuvoAudio.HasAnyPlayingInstances(title.ToLowerInvariant()));
        }

        // No click above names this sound, so the tour waits until something else starts it.
        yield return Wait.Until(() => NuvoAudio.HasAnyPlayingInstances("sleigh"));
        Log.Info("Every sound has played");
    }

    protected override void OnDestroyed()
    {
        // A manager that never started has nothing to stop or reset, and at shutdown there is no
        // later screen to reset it for.
        if (!SoundManagerLoader.IsInitialized || App.IsQuitting)
            return;
        // Twice: the first stop starts the march's ending.
        NuvoAudio.Stop(NuvoAudioType.All, 0);
        NuvoAudio.Stop(NuvoAudioType.All, 0);
        NuvoAudio.SetEffect(Effect.ResetLowPass());
        foreach (var (_, type) in volumes)
            NuvoAudio.SetVolume(type, 1);
    }

    private static void BuildVolumes(Stack card)
    {
        foreach (var (title, type) in volumes)
        {
            Stack row = card.Row();
            row.Text(title).Sized(150, 0);
            // Starts at 1, the value to which OnDestroyed resets each volume, so a newly built
            // slider agrees with the manager.
            Slider slider = row.Slider(0, 1, 1, position => NuvoAudio.SetVolume(type, VolumeAt(position))).Growing();
            Label level = row.Text("0 dB", Look.SmallSize, Look.QuietText, TextAnchor.MiddleRight).Sized(90, 0);
            // Uses the same conversion as the slider, so the label shows the volume that was set:
            // 0.5 gives 20 × log10(0.5), about -6 dB. Position 0 reads as off, since the logarithm
            // of 0 is not finite.
            slider.Changed.Add(position => level.Text = position > 0 ? $"{(int)MathF.Round(20 * MathF.Log10(VolumeAt(position)))} dB" : "off");
        }
    }

    private static float VolumeAt(float position) => position > 0 ? Utility.SliderToVolume(SliderType.NuvoVolume, position, allowBoost: false) : 0;

    private static IEnumerator ShowBanks(Stack card, SoundManagerLoader loader)
    {
        AudioAssetMapping[] banks = loader.AssetRegistry!.Mappings ?? [];
        // One label for each bank in the same order, so states[i] belongs to banks[i] in the loop
        // below.
        Label[] states = Array.ConvertAll(banks, bank =>
        {
            Stack row = card.Row();
            row.Text(bank.AssetKey!);
            return row.Text("", Look.SmallSize, Look.QuietText, TextAnchor.MiddleRight).Growing();
        });
        var pause = Wait.RealSeconds(BankRefreshTime);
        // Never ends by itself, so it must run as a routine of its own. If Open waited for it, the
        // volume card would not be built and the tour would never get past its first step.
        while (true)
        {
            var loaded = loader.GetLoadedAssetsInfo();
            foreach (var (i, bank) in banks.Index())
                states[i].Text = loaded.TryGetValue(bank.AssetKey!, out var info) ? LoadedText(bank, info.PlayCount) : "not loaded";
            yield return pause;
        }
    }

    /// <summary>
    /// Playing comes before persistence: a persistent bank with two sounds reads "loaded, 2
    /// playing", and "stays in memory" only when idle. Other idle banks show the unload delay.
    /// </summary>
    private static string LoadedText(AudioAssetMapping bank, int plays) => Look.In(Look.Green, "loaded") + (
        plays > 0 ? $", {plays} playing" : bank.Persistent ? ", stays in memory" : $", unloads after {SoundManagerLoader.UNLOAD_DELAY_SECONDS} s idle");

    private IEnumerator Open(Stack body)
    {
        float deadline = Time.Real + StartTimeout;
        while (!SoundManagerLoader.IsInitialized && Time.Real < deadline)
            yield return null;
        // The loop ends on success or after ten seconds, so the flag is checked again to tell
        // which it was.
        if (!SoundManagerLoader.IsInitialized)
        {
            body.Card().Text("The audio manager could not be started. The log says why.");
            yield break;
        }

        Stack sides = body.Sides().Growing();
        Stack music = sides.Card("Music").Growing();
        music.SceneObject.Add<MusicCard>().Build(music);
        Stack effects = sides.Card("Effects").Growing();
        effects.SceneObject.Add<EffectCard>().Build(effects);
        // Side by side in a portrait window too, which is not high enough for four cards.
        Stack foot = body.Row();
        StartRoutine(ShowBanks(foot.Card("Banks").Growing(), SoundManagerLoader.Instance!));
        BuildVolumes(foot.Card("Volume").Growing());
    }
}
