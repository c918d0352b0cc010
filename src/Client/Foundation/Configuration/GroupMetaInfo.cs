using System.Buffers;
using System.Reflection;
using System.Runtime.Loader;
using ProtoBuf.Meta;

namespace QUON.Common.Config;

/// <summary>One loaded file: its name, the types of its records, and the stream from which they are read.</summary>
public sealed class GroupMetaInfo(string assemblyName, string groupName) : IDisposable
{
    private string[] typeNames = [];
    private Type?[] types = [];
    private Assembly? assembly;

    public string GroupName { get; } = groupName;

    /// <summary>The names that this group added to its database; null where an entry was rejected as a duplicate.</summary>
    public string?[] ItemNames { get; private set; } = [];

    /// <summary>Owned by the code that opened it; the group never closes it.</summary>
    public Stream? UsedStream { get; private set; }

    public void BindStream(Stream stream) => UsedStream = stream;

    public void SetItemNames(string?[] names) => ItemNames = names;

    public void SetTypes(string[] names)
    {
        typeNames = names;
        types = new Type?[names.Length];
    }

    public string? GetTypeName(ushort index) => index < typeNames.Length ? typeNames[index] : null;

    /// <summary>The record type at an index of the file's type table; null when no type of that name is found.</summary>
    public Type? GetType(ushort index) => GetType(index, requested: null);

    /// <summary>Deserializes the length-prefixed message at the stream's position.</summary>
    public T? DoDeserialize<T>(Type type)
    {
        Stream stream = UsedStream!;
        int length = DatabaseStreamReader.CheckCount(stream, DatabaseStreamReader.ReadInt(stream));
        byte[] body = ArrayPool<byte>.Shared.Rent(length);
        try
        {
            stream.ReadExactly(body, 0, length);
            return (T?)RuntimeTypeModel.Default.Deserialize(type, new ReadOnlyMemory<byte>(body, 0, length));
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(body);
        }
    }

    public void Dispose()
    {
        UsedStream = null;
        ItemNames = [];
        SetTypes([]);
    }

    /// <summary>Reads a record as its stored type, or as T when that type is unknown. Returns default when the stored type is not a T.</summary>
    internal T? ReadRecord<T>(int offset)
    {
        if (UsedStream == null)
            return default;
        UsedStream.Position = offset;
        Type? type = GetType(DatabaseStreamReader.ReadUShort(UsedStream), typeof(T));
        if (type == null)
            ProtoBufInheritSupport.AddType(type = typeof(T));
        return type.IsAssignableTo(typeof(T)) ? DoDeserialize<T>(type) : default;
    }

    internal byte[]? ReadBytes(int offset, out string? typeName)
    {
        typeName = null;
        if (UsedStream == null)
            return null;
        UsedStream.Position = offset;
        typeName = GetTypeName(DatabaseStreamReader.ReadUShort(UsedStream));
        byte[] body = new byte[DatabaseStreamReader.CheckCount(UsedStream, DatabaseStreamReader.ReadInt(UsedStream))];
        UsedStream.ReadExactly(body);
        return body;
    }

    private Type? GetType(ushort index, Type? requested) => index < types.Length ? types[index] ??= FindType(typeNames[index], requested) : null;

    /// <summary>Searches the game's, the requested type's and the client's assembly. A name from a file must never load an assembly.</summary>
    private Type? FindType(string name, Type? requested)
    {
        if (name.Length == 0 || name.AsSpan().IndexOfAny(",[*&") >= 0)
            return null;
        assembly ??= AssemblyLoadContext.Default.Assemblies.FirstOrDefault(loaded => loaded.GetName().Name == assemblyName);
        Type? type = assembly?.GetType(name) ?? requested?.Assembly.GetType(name) ?? typeof(GroupMetaInfo).Assembly.GetType(name);
        ProtoBufInheritSupport.AddType(type);
        return type;
    }
}
