using System.Text;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>A file on its way to an asset, and the road from it to others.</summary>
internal sealed class AssetFile(string path, byte[] bytes)
{
    /// <summary>Its path in the bundle.</summary>
    public string Path { get; } = path;

    public byte[] Bytes { get; } = bytes;

    /// <summary>The bytes as UTF-8.</summary>
    public string Text => Encoding.UTF8.GetString(Bytes);

    /// <summary>The bytes of another file: one beside this one, or any that "@path" names. Null when there is none. On any thread.</summary>
    public byte[]? Read(string name) => null;

    /// <summary>Said while decoding: this "@path" will be referred to, so it is decoded ahead. On any thread.</summary>
    public void Expect(string reference) { }

    /// <summary>What "@path", "@path#part" or "!name" stands for; null and one warning when it can't be found. On the main thread.</summary>
    public T? Refer<T>(string reference) where T : EngineObject => (T?)Refer(typeof(T), reference);

    /// <summary>The same for a type known at run time.</summary>
    public EngineObject? Refer(Type type, string reference) => null;

    /// <summary>Something in this file that others reach by "@path#name". Names count for each type apart. On the main thread.</summary>
    public void AddPart(string name, EngineObject part) { }
}
