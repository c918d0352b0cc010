using System.Collections;
using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Engine.Scene;

/// <summary>
/// The members of a component class that <see cref="PooledClone"/> restores: the stored ones, and those that cloning leaves at their default
/// but others can set, such as event handlers.
/// </summary>
internal sealed class ClonePlan
{
    private const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly ConcurrentDictionary<Type, ClonePlan> known = new();

    private readonly Type type;
    private readonly FieldInfo[] members;
    private readonly int storedCount;
    private readonly Func<object, object, bool>?[] comparisons;
    private readonly Action<object, object>?[] copies, savings;
    private Action<object, object, List<int>>? collect;

    private ClonePlan(Type type)
    {
        this.type = type;
        IReadOnlyList<StoredMember> stored = StoredPlan.Of(type).Members;
        storedCount = stored.Count;
        FieldInfo[] fields = [.. stored.Select(static member => member.Field)];
        members = [.. fields, .. Open(type, [.. fields])];
        comparisons = new Func<object, object, bool>?[members.Length];
        copies = new Action<object, object>?[members.Length];
        savings = new Action<object, object>?[members.Length];
    }

    public int MemberCount => members.Length;

    public static ClonePlan Of(Type type) => known.GetOrAdd(type, static type => new(type));

    /// <summary>Adds the numbers of the members in which the clone differs from a new clone of the original.</summary>
    public void CollectDifferences(object original, object clone, List<int> into) => (collect ??= CompileCollect())(original, clone, into);

    /// <summary>Gives a member of the clone the value that cloning the original would give it.</summary>
    public void Restore(int member, object original, object clone)
    {
        if (member < storedCount)
            CopySaved(member, original, clone);
        else
            members[member].SetValue(clone, null);
    }

    /// <summary>An object without behaviour that holds the component's present values of some members.</summary>
    public object Save(object component, object? saved, int member)
    {
        saved ??= RuntimeHelpers.GetUninitializedObject(type);
        (savings[member] ??= CompileCopy(member, nameof(SignalBase.Save)))(component, saved);
        return saved;
    }

    public bool HasSaved(int member, object saved, object component) => (comparisons[member] ??= CompileSame(member))(saved, component);

    public void CopySaved(int member, object saved, object component) =>
        (copies[member] ??= CompileCopy(member, nameof(SignalBase.Restore)))(saved, component);

    /// <summary>The fields of a game class that aren't stored but that others can set, directly, as an event or through an auto-property, or that are marked.</summary>
    private static IEnumerable<FieldInfo> Open(Type type, HashSet<FieldInfo> stored)
    {
        for (Type? t = type; t != null && t.Assembly != typeof(ClonePlan).Assembly; t = t.BaseType)
        {
            foreach (FieldInfo field in t.GetFields(Own))
            {
                // A collection that can't be stored, such as a dictionary, holds what the component itself has gathered.
                bool isGathered = !StoredPlan.Stores(field.FieldType) && typeof(IEnumerable).IsAssignableFrom(field.FieldType);
                if (!field.IsInitOnly && !isGathered && !stored.Contains(field) && (field.IsPublic || t.GetEvent(field.Name, Own) is not null || HasOpenSetter(t, field)
                    || field.IsDefined(typeof(PerOwnerAttribute))))
                    yield return field;
            }
        }
    }

    private static bool HasOpenSetter(Type t, FieldInfo field)
    {
        int end = field.Name.IndexOf('>', StringComparison.Ordinal);
        return end > 1 && t.GetProperty(field.Name[1..end], Own)?.SetMethod is { IsPublic: true };
    }

    private Action<object, object, List<int>> CompileCollect()
    {
        ParameterExpression original = Expression.Parameter(typeof(object)), clone = Expression.Parameter(typeof(object));
        ParameterExpression into = Expression.Parameter(typeof(List<int>));
        ParameterExpression from = Expression.Variable(type), to = Expression.Variable(type);
        var steps = new List<Expression> { Expression.Assign(from, Expression.Convert(original, type)), Expression.Assign(to, Expression.Convert(clone, type)) };
        for (int i = 0; i < members.Length; i++)
        {
            Expression present = Expression.Field(to, members[i]);
            Expression same = i < storedCount
                ? Same(Expression.Field(from, members[i]), present)
                : Same(Expression.Default(members[i].FieldType), present);
            steps.Add(Expression.IfThen(Expression.Not(same), Expression.Call(into, nameof(List<>.Add), null, Expression.Constant(i))));
        }

        return Expression.Lambda<Action<object, object, List<int>>>(Expression.Block([from, to], steps), original, clone, into).Compile();
    }

    private Func<object, object, bool> CompileSame(int member)
    {
        ParameterExpression saved = Expression.Parameter(typeof(object)), component = Expression.Parameter(typeof(object));
        return Expression.Lambda<Func<object, object, bool>>(Same(Value(saved, member), Value(component, member)), saved, component).Compile();
    }

    private Action<object, object> CompileCopy(int member, string signalCopy)
    {
        ParameterExpression from = Expression.Parameter(typeof(object)), to = Expression.Parameter(typeof(object));
        Type valueType = members[member].FieldType;
        Expression source = Value(from, member), target = Value(to, member), value;
        if (typeof(SignalBase).IsAssignableFrom(valueType))
        {
            value = signalCopy == nameof(SignalBase.Save)
                ? Expression.Call(typeof(SignalBase), signalCopy, null, source)
                : Expression.Call(typeof(SignalBase), signalCopy, null, source, target);
            value = Expression.Convert(value, valueType);
        }
        else if (!StoredPlan.Stores(valueType))
        {
            value = source;
        }
        else
        {
            value = Expression.Invoke(Expression.Field(null, typeof(StoredCopy<>).MakeGenericType(valueType), nameof(StoredCopy<>.Of)), source);
        }

        return Expression.Lambda<Action<object, object>>(Expression.Assign(target, value), from, to).Compile();
    }

    private static Expression Same(Expression original, Expression copy)
    {
        if (StoredPlan.Stores(copy.Type))
            return StoredComparisons.Same(original, copy);
        return copy.Type.IsValueType || typeof(Delegate).IsAssignableFrom(copy.Type)
            ? Expression.Call(typeof(ClonePlan), nameof(AreEqual), [copy.Type], original, copy)
            : Expression.ReferenceEqual(original, copy);
    }

    private static bool AreEqual<T>(T a, T b) => EqualityComparer<T>.Default.Equals(a, b);

    private MemberExpression Value(Expression component, int member) => Expression.Field(Expression.Convert(component, type), members[member]);
}
