using Audio.Tests;
using Engine.Application;
using Engine.Audio;
using Engine.Hosting;
using Tovin.NuvoAudio;
using Tovin.NuvoAudio.Runtime;

namespace Bench.Stall;

/// <summary>Music and some 64 short sounds at a time, mixed on a thread of their own.</summary>
internal sealed class Sounds : IGamePart, IDisposable
{
    private const int SamplesPerFrame = 2 * SoundRenderer.SampleRate / 60;

    // Several, because a sound isn't repeated within a few frames.
    private static readonly SoundID[] hits = ["hit0", "hit1", "hit2", "hit3"];

    private readonly SemaphoreSlim frames = new(0);
    private readonly Thread mixer;
    private volatile bool isOver;

    public Sounds(HeadlessHost host)
    {
        var rig = new SoundRig(tracks: 70, host: host);
        rig.Add("music", SoundRig.Tone(200, 20));
        for (int i = 0; i < hits.Length; i++)
            rig.Add(hits[i].ToString(), SoundRig.Tone(1000 + i, 64 / 60f));
        AudioState output = Module<AudioState>.Current;
        output.HasDevice = true;
        mixer = new Thread(() => Mix(output.Renderer)) { IsBackground = true };
        mixer.Start();
    }

    public string Summary => $"{SoundManager.Instance.GetCurrentAudioPlayers().Count} sounds at the end";

    public void Step(int frame)
    {
        if (frame % 1200 == 0)
            NuvoAudio.Play("music").Result.AsBGM();
        NuvoAudio.Play(hits[frame % hits.Length], new Vector3(frame % 40, 0, frame % 23));
        frames.Release();
    }

    public void Dispose()
    {
        isOver = true;
        frames.Release();
        mixer.Join();
    }

    private void Mix(SoundRenderer renderer)
    {
        var samples = new float[SamplesPerFrame];
        while (true)
        {
            frames.Wait();
            if (isOver)
                return;
            renderer.Render(samples);
        }
    }
}
