#pragma warning disable IDE0005 // Also compiled into the benchmarks, which lack this project's global usings.
using System.Text;
using Content.Sounds;
using Engine.Application;
using Engine.Assets;
using Engine.Audio;
using Engine.Hosting;
using Engine.Scene;
using Tovin.NuvoAudio;
using Tovin.NuvoAudio.Data;
using Tovin.NuvoAudio.Runtime;

namespace Audio.Tests;

/// <summary>A running audio manager whose banks are made in code, without the resource system. The benchmarks use it too.</summary>
internal sealed class SoundRig : IDisposable
{
    public const float Amplitude = 0.5f;

    public const string Template = """
        { "name": "SoundManager", "components": [ { "type": "Tovin.NuvoAudio.Runtime.SoundManager", "fields": {
          "_audioPlayerTemplate": "@player.template", "_nuvoAudioMixer": "@main.mixer",
          "_setting": "@setting.data", "_audioAssetRegistryText": "@registry.json" } } ] }
        """;

    private readonly SceneObject managerTemplate;
    private int bankCount;

    /// <param name="host">A running host, which the rig takes over; null starts one.</param>
    public SoundRig(int tracks = 8, string registry = "{}", string template = Template, HeadlessHost? host = null)
    {
        Host = host ?? new HeadlessHost(new HostSettings { Seed = 1 });
        string path = Path.Combine(Folders.Temporary, "audio.bundle");
        Bundle.Write(path, [("soundmanager.template", Encoding.UTF8.GetBytes(template)), .. ManagerFiles(tracks, registry)]);
        managerTemplate = Bundle.Open(path)!.Load<SceneObject>("soundmanager.template")!;
        Restart();
    }

    public HeadlessHost Host { get; }

    public SoundManagerLoader Loader { get; } = new();

    /// <summary>What the manager's template refers to.</summary>
    public static IEnumerable<(string Path, byte[] Content)> ManagerFiles(int tracks, string registry) =>
    [
        ("main.mixer", MixerFile.Make(tracks, dominators: 2)),
        ("registry.json", Encoding.UTF8.GetBytes(registry)),
        ("setting.data", """{ "type": "Tovin.NuvoAudio.Data.RuntimeSetting", "fields": { } }"""u8.ToArray()),
        ("player.template", """
            { "name": "AudioPlayer", "components": [
              { "type": "AudioEmitter", "fields": { "PlayOnActivation": false, "MinDistance": 80, "MaxDistance": 100 } },
              { "type": "Tovin.NuvoAudio.Runtime.AudioPlayer" } ] }
            """u8.ToArray()),
    ];

    /// <summary>Replaces the sound manager. The banks stay.</summary>
    public void Restart() => Loader.CreateSoundManager(managerTemplate);

    /// <summary>A sine. Each clip of a test has its own frequency, by which it is recognised in the output.</summary>
    public static NuvoAudioClip Tone(float frequency, float seconds, int rate = 48000)
    {
        float[] samples = new float[(int)(seconds * rate)];
        for (int i = 0; i < samples.Length; i++)
            samples[i] = Amplitude * (float)Math.Sin(Math.Tau * frequency * i / rate);
        var clip = SoundClip.Create($"{frequency} Hz", samples.Length, 1, rate, streamed: false);
        clip.Write(samples, 0);
        return new NuvoAudioClip { AudioClip = clip };
    }

    public static AudioEntity Entity(string id, params NuvoAudioClip[] clips) =>
        new() { ID = id, Name = id, AudioType = NuvoAudioType.SFX, MasterVolume = 1, Pitch = 1, Clips = clips };

    /// <summary>Registers a sound in a bank of its own.</summary>
    public AudioEntity Add(string id, params NuvoAudioClip[] clips)
    {
        AudioEntity entity = Entity(id, clips);
        AddBank("bank" + ++bankCount, group: null, entity);
        return entity;
    }

    public void AddBank(string key, PlaybackGroup? group, params AudioEntity[] entities)
    {
        var bank = DataObject.Create<AudioAsset>();
        bank.Group = group;
        bank.Entities = entities;
        Loader.RegisterAudioAsset(key, bank, request: null);
    }

    public void Dispose() => Host.Dispose();
}
