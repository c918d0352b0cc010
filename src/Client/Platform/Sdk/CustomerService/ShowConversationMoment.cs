namespace KXSDK;

/// <summary>When a help page offers a conversation.</summary>
public enum ShowConversationMoment
{
    Never = 1,
    Always = 2,
    OnlyInAnswerPage = 3,
    AfterMarkingUnhelpful = 4,
}
