namespace Engine.Audio;

/// <summary>Something that wants to be heard.</summary>
internal interface IVoiceSource
{
    /// <summary>Once a frame: adds what is to be heard of it.</summary>
    void Order(SoundFrame frame, in Listener listener);
}
