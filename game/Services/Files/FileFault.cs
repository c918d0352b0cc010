namespace Services.Files;

/// <summary>What goes wrong with an answer of the file service.</summary>
public sealed record FileFault
{
    /// <summary>The whole answer: a status without content.</summary>
    public int? Status { get; init; }

    /// <summary>Ranges are ignored: the whole file comes.</summary>
    public bool NoRanges { get; init; }

    /// <summary>The length is not told.</summary>
    public bool NoLength { get; init; }

    /// <summary>After so many bytes the connection breaks.</summary>
    public int? CutAfter { get; init; }

    /// <summary>After so many bytes nothing more comes, and the connection stands.</summary>
    public int? StallAfter { get; init; }

    /// <summary>So many bytes are missing at the end, and the told length agrees with that.</summary>
    public int Missing { get; init; }

    /// <summary>The first byte is another one.</summary>
    public bool Damaged { get; init; }
}
