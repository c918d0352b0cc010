using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text.Json.Serialization;

namespace Engine.Scene;

/// <summary>A member that is serialized in content files and copied by cloning.</summary>
/// <param name="Name">The member's name in content files.</param>
/// <param name="Field">The field that holds its value.</param>
internal sealed record StoredMember(string Name, FieldInfo Field)
{
    public Type Type => Field.FieldType;
}

/// <summary>The cached list of a class's stored members, and a compiled function that copies them.</summary>
internal sealed class StoredPlan
{
    private const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly ConcurrentDictionary<Type, StoredPlan> known = new();

    private readonly Type type;
    private readonly Dictionary<string, int> numbers = [];
    private Func<object>? make;
    private Action<object, object>? copy;

    private StoredPlan(Type type)
    {
        this.type = type;
        var members = new List<StoredMember>();
        for (Type? t = type; t != null && !IsRoot(t); t = t.BaseType)
            members.InsertRange(0, t.Assembly == typeof(StoredPlan).Assembly ? OfEngine(t) : Marked(t));
        Members = members;
        for (int i = 0; i < members.Count; i++)
            numbers.TryAdd(members[i].Name, i);
    }

    /// <summary>The stored members in declaration order, base class first.</summary>
    public IReadOnlyList<StoredMember> Members { get; }

    /// <summary>Returns a member's index in <see cref="Members"/>, or -1 if the name is unknown.</summary>
    public int NumberOf(string name) => numbers.GetValueOrDefault(name, -1);

    public static StoredPlan Of(Type type) => known.GetOrAdd(type, static type => new(type));

    /// <summary>Whether members of this type are stored.</summary>
    public static bool Stores(Type type)
    {
        if (type.IsArray)
            return type.GetArrayRank() == 1 && Stores(type.GetElementType()!);
        if (type.IsGenericType && type.GetGenericTypeDefinition() is var generic && (generic == typeof(List<>) || generic == typeof(Nullable<>)))
            return Stores(type.GetGenericArguments()[0]);
        return IsPlain(type)
            || type == typeof(Gradient)
            || typeof(SignalBase).IsAssignableFrom(type)
            || typeof(EngineObject).IsAssignableFrom(type)
            || type.IsDefined(typeof(StoredAttribute), inherit: false);
    }

    /// <summary>Whether values of this type are cloned by plain assignment.</summary>
    public static bool IsPlain(Type type) =>
        type.IsPrimitive || type.IsEnum || type == typeof(string) || type == typeof(decimal) || type == typeof(LayerSet) || type == typeof(Curve)
        || type.IsValueType && (type.Namespace == typeof(Vector3).Namespace || type.Namespace == typeof(Color).Namespace)
        || Nullable.GetUnderlyingType(type) is { } inner && IsPlain(inner)
        || type.IsDefined(typeof(JsonConverterAttribute), inherit: true);

    public object Make() => (make ??= Factories.Compile<object>(type))();

    /// <summary>Copies the stored members. References into the hierarchy being cloned are remapped to the clones.</summary>
    public void Copy(object from, object to) => (copy ??= Compile())(from, to);

    private static bool IsRoot(Type t) =>
        t == typeof(object) || t == typeof(EngineObject) || t == typeof(Component)
            || t == typeof(StageBehaviour) || t == typeof(DataObject) || t == typeof(Transform);

    /// <summary>The stored members of an engine class: the backing fields of its publicly settable properties, plus <see cref="Marked"/>.</summary>
    private static IEnumerable<StoredMember> OfEngine(Type t)
    {
        foreach (PropertyInfo property in t.GetProperties(Own))
        {
            if (property.SetMethod is not { IsPublic: true } || property.GetMethod!.GetBaseDefinition() != property.GetMethod
                || property.GetIndexParameters().Length > 0 || property.IsDefined(typeof(NotStoredAttribute)))
                continue;
            FieldInfo? field = BackingField(t, property) ?? t.GetField(char.ToLowerInvariant(property.Name[0]) + property.Name[1..], Own);
            if (field is { IsInitOnly: false }
                && (Nullable.GetUnderlyingType(field.FieldType) ?? field.FieldType)
                    == (Nullable.GetUnderlyingType(property.PropertyType) ?? property.PropertyType)
                && Stores(field.FieldType))
                yield return new(property.Name, field);
        }

        foreach (StoredMember member in Marked(t))
            yield return member;
    }

    /// <summary>The public fields of a class and its members marked with <see cref="StoredAttribute"/>.</summary>
    private static IEnumerable<StoredMember> Marked(Type t)
    {
        foreach (FieldInfo field in t.GetFields(Own))
        {
            if (field.IsInitOnly || field.IsDefined(typeof(NotStoredAttribute))
                || field.IsDefined(typeof(CompilerGeneratedAttribute)) || !Stores(field.FieldType))
                continue;
            if (field.IsPublic || field.IsDefined(typeof(StoredAttribute)))
                yield return new(field.Name, field);
        }

        foreach (PropertyInfo property in t.GetProperties(Own))
        {
            if (property.IsDefined(typeof(StoredAttribute)) && BackingField(t, property) is { IsInitOnly: false } field && Stores(field.FieldType))
                yield return new(property.Name, field);
        }
    }

    private static FieldInfo? BackingField(Type t, PropertyInfo property) => t.GetField($"<{property.Name}>k__BackingField", Own);

    private Action<object, object> Compile()
    {
        ParameterExpression from = Expression.Parameter(typeof(object)), to = Expression.Parameter(typeof(object));
        // Unbox rather than convert, so that assignments modify the boxed struct and not a copy.
        Func<Expression, Expression> typed = type.IsValueType ? e => Expression.Unbox(e, type) : e => Expression.Convert(e, type);
        var steps = new List<Expression>();
        foreach (StoredMember member in Members)
        {
            Expression source = Expression.Field(typed(from), member.Field), target = Expression.Field(typed(to), member.Field);
            if (IsPlain(member.Type))
                steps.Add(Expression.Assign(target, source));
            else if (typeof(SignalBase).IsAssignableFrom(member.Type))
                steps.Add(Expression.Assign(target,
                    Expression.Convert(Expression.Call(typeof(SignalBase), nameof(SignalBase.CopyInto), null, source, target), member.Type)));
            else
                steps.Add(Expression.Assign(target,
                    Expression.Invoke(Expression.Field(null, typeof(StoredCopy<>).MakeGenericType(member.Type), nameof(StoredCopy<>.Of)), source)));
        }

        return steps.Count == 0 ? static (_, _) => { } : Expression.Lambda<Action<object, object>>(Expression.Block(steps), from, to).Compile();
    }
}
