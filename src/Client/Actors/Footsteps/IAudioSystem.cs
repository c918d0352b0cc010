using Engine.Audio;

namespace Footsteps;

/// <summary>An audio back end for footsteps, for the game code to implement.</summary>
public interface IAudioSystem
{
    void PlaySound(SoundClip clip, Vector3 position, float volume, float pitch, bool is3D);

    void PlayEvent(string eventName, Vector3 position, Dictionary<string, float>? parameters);

    void SetGlobalParameter(string parameterName, float value);

    void StopAllSounds();
}
