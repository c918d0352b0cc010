using GAS.Runtime;

[Stored]
public class SoundEffectClipEvent : ClipEventBase
{
    /// <summary>The sound's name in the game's audio system.</summary>
    public string AudioWavroName = "";
    public bool IsStopOnEnd;
    public bool isAttachToOwner;
}
