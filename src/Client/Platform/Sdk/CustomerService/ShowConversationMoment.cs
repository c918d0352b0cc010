namespace KXSDK;

/// <summary>When an FAQ page offers to start a conversation with support.</summary>
public enum ShowConversationMoment
{
    Never = 1,
    Always = 2,
    OnlyInAnswerPage = 3,
    AfterMarkingUnhelpful = 4,
}
