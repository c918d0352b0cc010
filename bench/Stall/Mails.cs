using Engine.Hosting;
using Plugins.ORVKStageMailSDK;
using Services;

namespace Bench.Stall;

/// <summary>A page of 20 mails every five seconds.</summary>
internal sealed class Mails : IGamePart
{
    private const int FramesPerPage = 300, MailsPerPage = 20, ResultsOfStart = 2;

    private readonly MailClient client = new();

    public Mails(LocalServices services, HeadlessHost host)
    {
        List<ORVKMailData> mails = [.. Enumerable.Range(0, MailsPerPage).Select(i => new ORVKMailData { mailId = $"m{i}", content = new string('c', 1000) })];
        services.Mail.Traffic["get-mail-paging"].Answer = MailJson.Write(new MailResultNewList { retCode = "succ", data = new() { mailList = mails } });
        host.StepUntil(() =>
        {
            ORVKStageMailSDK.Instance.notifyQueue();
            return client.Results == ResultsOfStart;
        });
    }

    public string Summary => $"{client.Results - ResultsOfStart} pages of mails";

    public void Step(int frame)
    {
        ORVKStageMailSDK.Instance.notifyQueue();
        if (frame % FramesPerPage == 0)
            ORVKStageMailSDK.Instance.QueryMailList([1], needMailContent: true, -1, 0, MailsPerPage, "", filterLockMail: false);
    }
}
