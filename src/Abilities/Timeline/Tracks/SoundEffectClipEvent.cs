using GAS.Runtime;

[Stored]
public class SoundEffectClipEvent : ClipEventBase
{
    /// <summary>What the game's sound system calls it.</summary>
    public string AudioWavroName = "";
    public bool IsStopOnEnd;
    public bool isAttachToOwner;
}
