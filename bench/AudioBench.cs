using System.Diagnostics;
using System.Text;
using Audio.Tests;
using BenchmarkDotNet.Attributes;
using Content.Sounds;
using Engine.Application;
using Engine.Assets;
using Engine.Audio;
using Engine.Scene;
using Tovin.NuvoAudio;
using Tovin.NuvoAudio.Data;

namespace Bench;

/// <summary>The audio manager's hot paths.</summary>
[MemoryDiagnoser]
public class AudioBench
{
    private const int Voices = 64, Banks = 200, SoundsPerBank = 25, Plays = 10_000, PlaysPerFrame = 4, BlockFrames = 512;
    private const float Endless = 1e7f;

    private readonly float[] block = new float[BlockFrames * 2];
    private readonly List<double> loadFrames = [];
    private SoundRig rig = null!;
    private string musicBundle = "";

    private static AudioState Output => Module<AudioState>.Current;

    [GlobalSetup(Target = nameof(FrameWithFades))]
    public void StartFades()
    {
        StartWithRegistry();
        for (int bank = 0; bank < Banks; bank++)
            rig.Loader.AddSoundTrace($"sound{bank}_0", bank + 1);
        rig.Add("pad", SoundRig.Tone(400, 1));
        for (int i = 0; i < Voices; i++)
            NuvoAudio.Play("pad", fadeIn: Endless).Result.SetVolume(0.5f, Endless);
        // Pretend to have an audio device, so that a frame only submits commands and doesn't mix.
        Output.HasDevice = true;
        rig.Host.Step(1, 10);
    }

    [GlobalSetup(Target = nameof(PlayToEnd))]
    public void AddClick()
    {
        rig = new SoundRig();
        rig.Add("click", SoundRig.Tone(1000, 0.0002f));
    }

    [GlobalSetup(Target = nameof(MixerBlock))]
    public void StartVoices()
    {
        rig = new SoundRig(Voices);
        // Stored as 16-bit samples, like a clip loaded from a file.
        var clip = new SoundClip(new Pcm16Sound(new short[2 * 44100], channels: 2, frequency: 44100));
        clip.Write([.. Enumerable.Range(0, 2 * 44100).Select(i => MathF.Sin(i * 0.01f) / Voices)], 0);
        rig.Add("voice", new NuvoAudioClip { AudioClip = clip });
        for (int i = 0; i < Voices; i++)
        {
            IAudioPlayer play = NuvoAudio.Play("voice", new Vector3(i - Voices / 2, 0, 5)).Result.SetPitch(0.7f + i * 0.01f);
            play.AudioSource!.loop = true;
            if (i % 4 == 0)
                play.AddLowPassEffect(filter => filter.cutoffFrequency = 2000);
        }

        rig.Host.Step(0.01f, 10);
    }

    [GlobalSetup(Target = nameof(FrameWithSpectrum))]
    public void StartSpectrum()
    {
        rig = new SoundRig();
        rig.Add("pad", SoundRig.Tone(400, 1));
        var analyzer = new SceneObject("spectrum").Add<SpectrumAnalyzer>();
        analyzer._bands = [.. Enumerable.Range(1, 64).Select(i => new SpectrumAnalyzer.Band { Frequency = i * 300 })];
        analyzer.SetSource(NuvoAudio.Play("pad").Result);
        rig.Host.Step(0.01f, 10);
        Output.HasDevice = true;
    }

    [GlobalSetup(Target = nameof(TracePlay))]
    public void StartWithRegistry()
    {
        AudioAssetMapping[] mappings = [.. Enumerable.Range(0, Banks).Select(bank => new AudioAssetMapping
        {
            AssetKey = "Bank" + bank,
            SoundIDs = [.. Enumerable.Range(0, SoundsPerBank).Select(sound => $"sound{bank}_{sound}")],
        })];
        rig = new SoundRig(Voices, Json.Write(new AudioAssetRegistry { Mappings = mappings }));
    }

    [GlobalSetup(Target = nameof(LoadMusicBank))]
    public void WriteMusicBank()
    {
        const int seconds = 180;
        const string bank = """
            { "type": "Tovin.NuvoAudio.Data.AudioAsset", "fields": { "Entities": [ { "ID": "music", "Clips": [ { "AudioClip": "@music.ogg" } ] } ] } }
            """;
        rig = new SoundRig();
        var score = new Score(seconds);
        for (int i = 0; i < seconds; i++)
            score.Add(Instrument.Harp, 50 + i % 24, i, 1, 0.2f);
        musicBundle = Path.Combine(Folders.Temporary, "music.bundle");
        Bundle.Write(musicBundle, [("bank.data", Encoding.UTF8.GetBytes(bank)), ("music.ogg", score.ToOgg())]);
        LoadMusicBank();
        loadFrames.Clear();
    }

    [GlobalCleanup]
    public void End()
    {
        if (loadFrames.Count > 0)
            Console.WriteLine($"// Longest frame of a load: median {loadFrames.Order().ElementAt(loadFrames.Count / 2):F2} ms, "
                + $"worst {loadFrames.Max():F2} ms");
        rig.Dispose();
    }

    /// <summary>A whole frame with 64 players that each run two fades, and 200 traced banks.</summary>
    [Benchmark]
    public void FrameWithFades() => rig.Host.Step();

    /// <summary>One short sound from Play until its player returns to the pool, including its share of frame updates and mixing.</summary>
    [Benchmark(OperationsPerInvoke = Plays)]
    public void PlayToEnd()
    {
        for (int i = 1; i <= Plays; i++)
        {
            NuvoAudio.Play("click");
            if (i % PlaysPerFrame == 0)
                rig.Host.Step(0.0005f, 2);
        }
    }

    /// <summary>Mixes 10.7 ms from 64 positional, pitch-shifted stereo voices, 16 of them filtered, each on its own track.</summary>
    [Benchmark]
    public void MixerBlock() => Output.Renderer.Render(block);

    /// <summary>A whole frame with a spectrum of 1024 bins in 64 bands.</summary>
    [Benchmark]
    public void FrameWithSpectrum() => rig.Host.Step();

    /// <summary>Adding and removing the trace of the last of 5,000 ids in 200 banks.</summary>
    [Benchmark]
    public void TracePlay()
    {
        rig.Loader.AddSoundTrace("sound199_24", 1);
        rig.Loader.RemoveSoundTrace("sound199_24", 1);
    }

    /// <summary>Loads a bank with three minutes of Ogg music. The figure that matters is the longest frame, which the cleanup prints.</summary>
    [Benchmark]
    public void LoadMusicBank()
    {
        Bundle bundle = Bundle.Open(musicBundle)!;
        using Loading<EngineObject> loading = bundle.LoadAsync("bank.data");
        double longest = 0;
        while (!rig.Loader.IsAudioAssetLoaded("music"))
        {
            Thread.Sleep(5);
            long start = Stopwatch.GetTimestamp();
            rig.Host.Step();
            if (loading.IsDone)
                rig.Loader.RegisterAudioAsset("music", (AudioAsset)loading.Result!, request: null);
            longest = Math.Max(longest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }

        loadFrames.Add(longest);
        rig.Loader.UnloadAllAssets();
        bundle.Unload();
    }
}
