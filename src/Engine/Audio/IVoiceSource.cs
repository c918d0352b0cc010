namespace Engine.Audio;

/// <summary>Supplies voices to the audio thread, like an emitter or a video player.</summary>
internal interface IVoiceSource
{
    /// <summary>Called once per frame on the main thread; adds the source's voices and their parameters to the frame.</summary>
    void Submit(SoundFrame frame, in Listener listener);
}
