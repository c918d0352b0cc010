using System.Text;

namespace Services.Mail;

/// <summary>One mail as the service keeps it. Its properties, in camel case, are the keys on the wire.</summary>
public sealed record MailRecord
{
    /// <summary>Bit of <see cref="Sf"/>: the content is sent as Base64 of gzip.</summary>
    public const byte GzipFlag = 1;

    /// <summary>Bit of <see cref="Sf"/>: this is the sender's own copy.</summary>
    public const byte SendBoxFlag = 2;

    public string MailId { get; init; } = "";
    public int MailType { get; init; } = 1;
    public long FromRoleId { get; init; }
    public long ToRoleId { get; init; }
    public long[] ToRoleIdList { get; init; } = [];
    public string Title { get; init; } = "";
    public string SubTitle { get; init; } = "";

    /// <summary>Always plain text here, whatever <see cref="Sf"/> says.</summary>
    public string Content { get; init; } = "";

    /// <summary>When set, lists and pushes leave the content out and the client fetches it separately.</summary>
    public string ContentId { get; init; } = "";
    public long CreateTime { get; init; }
    public long UpdateTime { get; init; }
    public string[] Flags { get; init; } = [];
    public string Userdata { get; init; } = "";
    public string Reward { get; init; } = "";
    public bool RewardTaken { get; init; }
    public bool ReadStatus { get; init; }
    public bool IsLock { get; init; }
    public long Lifetime { get; init; }
    public string Version { get; init; } = "";
    public string AllianceId { get; init; } = "";
    public byte Order { get; init; }
    public MailStatistics? StatisticData { get; init; }
    public byte Sf { get; init; }

    internal bool IsInInbox => (Sf & SendBoxFlag) == 0;

    internal string WireContent => (Sf & GzipFlag) == 0 ? Content : Convert.ToBase64String(Gzip.Pack(Encoding.UTF8.GetBytes(Content)));

    internal MailRecord ToWire(bool needContent = false) => this with { Content = needContent || ContentId == "" ? WireContent : "" };
}

/// <summary>The poll of a statistics mail. <paramref name="Timeout"/> is its end, in milliseconds since 1970 UTC.</summary>
public sealed record MailStatistics(string StatisticId, long CreatorId, long Timeout, string Reply = "");
