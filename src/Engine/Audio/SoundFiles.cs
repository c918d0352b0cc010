namespace Engine.Audio;

/// <summary>Lets tools validate sound files without a running engine.</summary>
public static class SoundFiles
{
    /// <summary>Decodes a sound file as loading would and returns its length in seconds. Throws when it is damaged.</summary>
    public static float Measure(string extension, byte[] file)
    {
        SoundData sound = AudioAssets.Decoders[extension](file);
        return (float)sound.Frames / sound.Frequency;
    }

    /// <summary>Whether files with this extension, such as ".ogg", load as a <see cref="SoundClip"/>.</summary>
    public static bool IsSound(string extension) => AudioAssets.Decoders.ContainsKey(extension);
}
