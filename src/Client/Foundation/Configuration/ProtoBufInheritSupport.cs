using System.Reflection;
using Engine.Application;
using ProtoBuf;
using ProtoBuf.Meta;

/// <summary>Makes the marked members of base types fields of the derived type's own message, under their own numbers.</summary>
public static class ProtoBufInheritSupport
{
    private const BindingFlags AnyAccess = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    // The type model can't forget either: both last for the process.
    private static readonly HashSet<Type> added_types = [];

    /// <summary>Registers a record type and those of its members, before the first message of it is read or written.</summary>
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
                TakeOver(ancestor, type);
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

    private static void TakeOver(Type ancestor, Type type)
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
