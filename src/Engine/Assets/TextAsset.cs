using System.Text;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>The raw content of a file whose extension has no dedicated reader.</summary>
public sealed class TextAsset : EngineObject
{
    internal TextAsset(byte[] bytes) => Bytes = bytes;

    /// <summary>The file's bytes. The array is shared, not copied.</summary>
    public byte[] Bytes { get; }

    /// <summary>The content decoded as UTF-8, without a byte order mark.</summary>
    public string Text => field ??= Encoding.UTF8.GetString(StripBom(Bytes));

    /// <summary>Strips a UTF-8 byte order mark, which some editors write.</summary>
    internal static ReadOnlySpan<byte> StripBom(ReadOnlySpan<byte> bytes) => bytes.StartsWith("\uFEFF"u8) ? bytes[3..] : bytes;

    internal override EngineObject CopyAsset() => new TextAsset([.. Bytes]) { Name = Name + "(Clone)" };
}
