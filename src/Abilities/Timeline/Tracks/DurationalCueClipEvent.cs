namespace GAS.Runtime;

[Stored]
public class DurationalCueClipEvent : ClipEventBase
{
    public GameplayCueDurational? cue;
}
