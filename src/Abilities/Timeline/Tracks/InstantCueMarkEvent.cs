namespace GAS.Runtime;

[Stored]
public class InstantCueMarkEvent : MarkEventBase
{
    public List<GameplayCueInstant> cues = [];
}
