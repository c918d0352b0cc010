using System.Text;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>A file of no other kind.</summary>
public sealed class TextAsset : EngineObject
{
    internal TextAsset(byte[] bytes) => Bytes = bytes;

    /// <summary>Its content.</summary>
    public byte[] Bytes { get; }

    /// <summary>Its content as UTF-8.</summary>
    public string Text => field ??= Decode(Bytes);

    internal static string Decode(byte[] bytes) => Encoding.UTF8.GetString(WithoutMark(bytes));

    /// <summary>Some editors begin a text with a mark of its encoding.</summary>
    internal static ReadOnlySpan<byte> WithoutMark(ReadOnlySpan<byte> bytes) => bytes.StartsWith("\uFEFF"u8) ? bytes[3..] : bytes;

    internal override EngineObject CopyAsset() => new TextAsset([.. Bytes]) { Name = Name + "(Clone)" };
}
