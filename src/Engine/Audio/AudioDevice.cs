using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Application;
using SDL;
using static SDL.SDL3;

namespace Engine.Audio;

/// <summary>Plays the renderer's samples on the default audio device. While there is none, they are discarded in real time.</summary>
internal sealed unsafe class AudioDevice : IDisposable
{
    /// <summary>The usual length of a device's audio buffer.</summary>
    public const double RequestSeconds = 1024.0 / SoundRenderer.SampleRate;

    private const int CheckMilliseconds = 2000;

    private readonly SoundRenderer renderer;
    private readonly GCHandle handle;
    private SDL_AudioStream* stream;
    private SilentOutput? silence;
    private string? driver;
    private long nextCheck = Environment.TickCount64 + CheckMilliseconds;

    /// <summary>Opens the default device, if there is one.</summary>
    public AudioDevice(SoundRenderer renderer)
    {
        this.renderer = renderer;
        handle = GCHandle.Alloc(renderer);
        if (!TryOpen())
            StartSilence();
    }

    /// <summary>True while there is no device.</summary>
    public bool IsSilent => silence != null;

    /// <summary>Calls <see cref="Check"/> every few seconds. To be called each frame.</summary>
    public void Update()
    {
        long start = Environment.TickCount64;
        if (start < nextCheck)
            return;
        Check();
        // An unreachable sound server can block the main thread, so slow checks are made less often.
        const int maxShare = 20;
        long end = Environment.TickCount64;
        nextCheck = end + Math.Max(CheckMilliseconds, (end - start) * maxShare);
    }

    /// <summary>Opens a device that has appeared, and notices the loss of the last one. Main thread only.</summary>
    public void Check()
    {
        if (IsSilent)
        {
            if (TryOpen())
                Log.Info("A sound device was found.");
        }
        else if (!IsAnyConnected())
        {
            // SDL switches between devices by itself, but it doesn't reconnect to a sound server.
            Close();
            StartSilence();
        }
    }

    public void Dispose()
    {
        silence?.Dispose();
        Close();
        handle.Free();
    }

    private static bool IsAnyConnected()
    {
        int count;
        SDL_free(SDL_GetAudioPlaybackDevices(&count));
        return count > 0;
    }

    private static bool HasSoundCard() => Directory.Exists("/dev/snd") && Directory.GetFiles("/dev/snd", "pcm*p").Length > 0;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Feed(nint source, SDL_AudioStream* stream, int bytes, int total)
    {
        const int MaxSamples = 4096;
        float* samples = stackalloc float[MaxSamples];
        var renderer = (SoundRenderer)GCHandle.FromIntPtr(source).Target!;
        for (int left = bytes / sizeof(float) & ~1; left > 0; left -= MaxSamples)
        {
            int count = Math.Min(left, MaxSamples);
            renderer.Render(new Span<float>(samples, count));
            SDL_PutAudioStreamData(stream, (nint)samples, count * sizeof(float));
        }
    }

    private bool TryOpen()
    {
        // Reconnect through the same driver: ALSA would seize the sound card before a restarted sound server can.
        if (driver != null)
            SDL_SetHint(SDL_HINT_AUDIO_DRIVER, driver);
        // Without a sound card, probing ALSA would flood the console with errors.
        else if (OperatingSystem.IsLinux() && !HasSoundCard())
            SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "pipewire,pulseaudio");
        else
            SDL_ResetHint(SDL_HINT_AUDIO_DRIVER);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            return false;
        var format = new SDL_AudioSpec { format = SDL_AudioFormat.SDL_AUDIO_F32LE, channels = 2, freq = SoundRenderer.SampleRate };
        stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Feed, GCHandle.ToIntPtr(handle));
        if (stream == null)
        {
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
            return false;
        }

        // Only one thread may render, and the device starts with this call.
        silence?.Dispose();
        silence = null;
        SDL_ResumeAudioStreamDevice(stream);
        driver = SDL_GetCurrentAudioDriver();
        return true;
    }

    private void Close()
    {
        if (stream == null)
            return;
        SDL_DestroyAudioStream(stream);
        stream = null;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    private void StartSilence()
    {
        Log.Info("There is no sound device: the program runs silently until one appears.");
        silence = new SilentOutput(renderer);
    }

    /// <summary>Renders at the pace of a device, so that the audio clock keeps running.</summary>
    private sealed class SilentOutput : IDisposable
    {
        private readonly SoundRenderer renderer;
        private readonly ManualResetEventSlim end = new();
        private readonly Thread thread;

        public SilentOutput(SoundRenderer renderer)
        {
            this.renderer = renderer;
            thread = new Thread(Run) { IsBackground = true, Name = "Silence" };
            thread.Start();
        }

        public void Dispose()
        {
            end.Set();
            thread.Join();
            end.Dispose();
        }

        private void Run()
        {
            const double maxDelay = 1;
            var samples = new float[(int)(RequestSeconds * SoundRenderer.SampleRate) * 2];
            var watch = Stopwatch.StartNew();
            double rendered = 0;
            while (!end.Wait(TimeSpan.FromSeconds(RequestSeconds)))
            {
                double now = watch.Elapsed.TotalSeconds;
                // Don't catch up on the hours that the computer was asleep.
                rendered = Math.Max(rendered, now - maxDelay);
                for (; rendered + RequestSeconds <= now; rendered += RequestSeconds)
                    renderer.Render(samples);
            }
        }
    }
}
