using System.Reflection;
using Engine.Application;
using ProtoBuf;
using ProtoBuf.Meta;

/// <summary>Flattens inheritance: the [ProtoMember] members of base types become fields of the derived message, with the same tags.</summary>
public static class ProtoBufInheritSupport
{
    private const BindingFlags AnyAccess = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    // Not reset in App.Ended, because the serializer's type model also lasts for the whole process.
    private static readonly HashSet<Type> added_types = [];

    /// <summary>Registers a record type and the types of its members. Call it before the type is first serialized or deserialized.</summary>
    public static void AddType(Type? type)
    {
        if (type == null || added_types.Contains(type) || !IsContract(type))
            return;
        added_types.Add(type);
        foreach (MemberInfo member in MarkedMembers(type, AnyAccess))
            AddMemberType((member as FieldInfo)?.FieldType ?? (member as PropertyInfo)?.PropertyType);
        for (Type? ancestor = type.BaseType; ancestor != null && ancestor != typeof(object); ancestor = ancestor.BaseType)
        {
            if (IsContract(ancestor))
                AddInheritedMembers(ancestor, type);
        }
    }

    private static bool IsContract(Type type) => type.IsDefined(typeof(ProtoContractAttribute), inherit: false);

    private static IEnumerable<MemberInfo> MarkedMembers(Type type, BindingFlags which) =>
        type.GetMembers(which).Where(member => member.IsDefined(typeof(ProtoMemberAttribute)));

    private static void AddMemberType(Type? type)
    {
        if (type == null)
            return;
        foreach (Type argument in type.GetGenericArguments())
            AddType(argument);
        if (type.IsArray)
            AddType(type.GetElementType());
        AddType(type);
    }

    private static void AddInheritedMembers(Type ancestor, Type type)
    {
        MetaType message = RuntimeTypeModel.Default.Add(type);
        foreach (MemberInfo member in MarkedMembers(ancestor, AnyAccess | BindingFlags.DeclaredOnly))
        {
            int number = member.GetCustomAttribute<ProtoMemberAttribute>()!.Tag;
            if (message[number] != null)
                continue;
            try
            {
                message.Add(number, member.Name);
            }
            catch (Exception e)
            {
                LeveledLog.Warning($"{type.FullName} is read without {ancestor.Name}.{member.Name}: {e.Message}");
            }
        }
    }
}
