namespace Services.Files;

/// <summary>The faults to inject into one response of the file service.</summary>
public sealed record FileFault
{
    /// <summary>Responds with this HTTP status and no body.</summary>
    public int? Status { get; init; }

    /// <summary>Ignores the Range header and sends the whole file.</summary>
    public bool NoRanges { get; init; }

    /// <summary>Omits the Content-Length header.</summary>
    public bool NoLength { get; init; }

    /// <summary>Drops the connection after this many bytes.</summary>
    public int? CutAfter { get; init; }

    /// <summary>Stops sending after this many bytes but keeps the connection open.</summary>
    public int? StallAfter { get; init; }

    /// <summary>Truncates the file by this many bytes, with a matching Content-Length.</summary>
    public int Missing { get; init; }

    /// <summary>Corrupts the first byte sent.</summary>
    public bool Damaged { get; init; }
}
