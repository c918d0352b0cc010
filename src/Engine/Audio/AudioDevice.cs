using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Application;
using SDL;
using static SDL.SDL3;

namespace Engine.Audio;

/// <summary>The audio output device, which pulls samples on its own thread. Without sound hardware it uses SDL's silent dummy driver.</summary>
internal sealed unsafe class AudioDevice : IDisposable
{
    /// <summary>The audio that a device usually asks for at a time.</summary>
    public const double RequestSeconds = 1024.0 / SoundRenderer.SampleRate;

    private const string DummyDriver = "dummy";

    private readonly GCHandle renderer;
    private readonly SDL_AudioStream* stream;

    private AudioDevice(SoundRenderer source)
    {
        renderer = GCHandle.Alloc(source);
        var format = new SDL_AudioSpec { format = SDL_AudioFormat.SDL_AUDIO_F32LE, channels = 2, freq = SoundRenderer.SampleRate };
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Feed, GCHandle.ToIntPtr(renderer));
    }

    /// <summary>Opens the default device. Null when that fails; the main loop must then render the audio itself.</summary>
    public static AudioDevice? Open(SoundRenderer source)
    {
        // Without sound hardware, probing ALSA would flood the console with errors.
        if (OperatingSystem.IsLinux() && !Directory.Exists("/dev/snd"))
            SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "pipewire,pulseaudio," + DummyDriver);
        var device = new AudioDevice(source);
        if (device.stream == null)
        {
            device.Dispose();
            SDL_SetHint(SDL_HINT_AUDIO_DRIVER, DummyDriver);
            device = new AudioDevice(source);
        }

        if (SDL_GetCurrentAudioDriver() == DummyDriver)
            Log.Info("There is no sound device: the program runs silently.");
        if (device.stream != null && SDL_ResumeAudioStreamDevice(device.stream))
            return device;
        device.Dispose();
        return null;
    }

    public void Dispose()
    {
        if (stream != null)
            SDL_DestroyAudioStream(stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        renderer.Free();
    }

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
}
