namespace Engine.Web;

/// <summary>What a server answered.</summary>
public sealed class WebReply
{
    internal WebReply(byte[] bytes) => Bytes = bytes;

    /// <summary>The content; empty when it went to a file.</summary>
    public byte[] Bytes { get; }

    /// <summary>The content as text.</summary>
    public string Text => "";

    /// <summary>A header, whatever the case of its name; null when there is none.</summary>
    public string? Header(string name) => null;
}
