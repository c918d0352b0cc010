/// <summary>A failed HTTP request. The message must not contain the URL, because callers search it for status codes.</summary>
internal sealed class TransportException(string kind, Exception? cause = null) : Exception("Error: " + kind, cause);
