/*
 * Carries the options that ShowSingleFAQ passes to the platform; both enums start as 0, which
 * neither of them names.
 */
namespace KXSDK;

/// <summary>Options for opening a single FAQ entry.</summary>
public class FaqParams
{
    public string? FaqId { get; set; }
    public ShowConversationMoment ShowConversation { get; set; }
    public ServiceChannel ServiceChannel { get; set; }

    public override string ToString() => $"FaqParams{{FaqId={FaqId}, ShowConversation={ShowConversation}, ServiceChannel={ServiceChannel}}}";
}
