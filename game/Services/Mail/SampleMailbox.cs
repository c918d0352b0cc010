namespace Services.Mail;

/// <summary>The mails that the roles of the mail test screens start with.</summary>
public static class SampleMailbox
{
    /// <summary>The default role of the live client's screen.</summary>
    public const long LiveRole = 10000000401;

    /// <summary>The default role of the older API's screen.</summary>
    public const long OlderRole = 1179663;

    /// <summary>The id of the statistics mail, which is open for 30 days.</summary>
    public const string PollId = "poll";

    /// <summary>Type 1 has this many ordinary mails, enough for a list to scroll and recycle its items.</summary>
    public const int ReportCount = 60;

    private const long Minute = 60_000;
    private const long Steward = 604;

    private static readonly (int Type, string Title, string Content)[] notices =
    [
        (2, "Supplies arrived", "The caravan brought timber and rope."),
        (3, "Alliance invitation", "The Northern Watch invites you to join."),
        (4, "Wall repaired", "The east wall stands again."),
        (5, "Market day", "Traders stay at the gate until dusk."),
        (6, "Storm warning", "Bring the herds in before nightfall."),
        (7, "New recruits", "Five volunteers wait in the yard."),
        (8, "Well finished", "The second well gives clear water."),
        (9, "Festival", "欢迎来到前哨站！ The lanterns go up tonight."),
        (10, "Tax collected", "The treasury has grown by 120 coins."),
        (1000, "A letter from Mira", "Meet me at the watchtower tomorrow."),
    ];

    internal static IEnumerable<long> Roles => [LiveRole, OlderRole];

    internal static void Fill(Mailbox mailbox)
    {
        // Oldest first. The older screen orders its pages by their newest unread mail, so this lists them as 1, 2, 3, …
        MailRecord[] mails = [.. Enumerable.Range(1, ReportCount).Select(Report), .. Notices().Reverse(), .. SpecialMails(mailbox.RoleId)];
        long oldest = Mailbox.Now - mails.Length * 17 * Minute;
        for (int i = 0; i < mails.Length; i++)
            mailbox.Add(mails[i] with { CreateTime = oldest + i * 17 * Minute });
    }

    private static MailRecord Report(int number) => new()
    {
        MailId = $"report-{number}",
        FromRoleId = Steward,
        Title = $"Patrol report {number}",
        Content = $"Patrol {number} is back. It saw {number % 7} wolves and no raiders.",
        // Only read mails: opening an unread one pushes an update, which drops the content that has just been fetched.
        ContentId = number % 10 == 4 ? $"report-text-{number}" : "",
        Reward = number % 3 == 0 ? $"{number * 10} wood" : "",
        RewardTaken = number % 6 == 0,
        ReadStatus = number % 2 == 0,
        IsLock = number % 20 == 7,
        Order = (byte)(number is 12 or 33 ? 2 : 0),
    };

    private static IEnumerable<MailRecord> Notices() => notices.Select(notice => new MailRecord
    {
        MailId = $"notice-{notice.Type}",
        MailType = notice.Type,
        FromRoleId = Steward,
        Title = notice.Title,
        Content = notice.Content,
        Reward = notice.Type % 4 == 2 ? "50 coins" : "",
        ReadStatus = notice.Type == 1000,
        IsLock = notice.Type == 5,
    });

    private static MailRecord[] SpecialMails(long roleId) =>
    [
        new()
        {
            MailId = "sent",
            MailType = 1000,
            FromRoleId = roleId,
            ToRoleId = Steward,
            ToRoleIdList = [Steward],
            Title = "Orders for the night",
            Content = "Double the guard at the gate.",
            ReadStatus = true,
            Sf = MailRecord.SendBoxFlag,
        },
        new()
        {
            MailId = PollId,
            FromRoleId = Steward,
            Title = "A question for everyone",
            Content = "Please answer within 30 days.",
            Reward = "10 coins",
            Order = 1,
            StatisticData = new MailStatistics("sample-poll", Steward, Mailbox.Now + 30 * 24 * 60 * Minute),
        },
    ];
}
