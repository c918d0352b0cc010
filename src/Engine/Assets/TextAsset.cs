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
    public string Text => field ??= Encoding.UTF8.GetString(Bytes);
}
