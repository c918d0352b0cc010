namespace Builder;

/// <summary>The content can't be built as it is; the message says what to change.</summary>
public sealed class ContentException(string message) : Exception(message);
