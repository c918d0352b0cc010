/// <summary>No usable answer came. The text names the kind of failure and no address: callers search it.</summary>
internal sealed class TransportException(string kind, Exception? cause = null) : Exception("Error: " + kind, cause);
