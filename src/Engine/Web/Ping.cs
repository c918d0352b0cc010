namespace Engine.Web;

/// <summary>Measures the way to a host and back.</summary>
public sealed class Ping
{
    private Ping(string address) => Address = address;

    /// <summary>Sends one off.</summary>
    public static Ping Start(string host) => new(host);

    /// <summary>Whether the answer is there, or none will come.</summary>
    public bool IsDone => true;

    /// <summary>How long it took, at least 1; -1 on failure.</summary>
    public int Milliseconds => -1;

    /// <summary>The host.</summary>
    public string Address { get; }
}
