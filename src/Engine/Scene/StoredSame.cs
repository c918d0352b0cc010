using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine.Scene;

/// <summary>Caches the function that tells whether a clone's value still is what <see cref="StoredCopy{T}"/> would make of the original's.</summary>
internal static class StoredSame<T>
{
    public static readonly Func<T, T, bool> Of = StoredComparisons.Make<T>();
}

internal static class StoredComparisons
{
    private static readonly ConcurrentDictionary<Type, Func<object, object, bool>> records = new();

    /// <summary>Builds the comparison of two members. It allocates nothing when it runs.</summary>
    public static Expression Same(Expression original, Expression copy)
    {
        Type type = original.Type;
        if (type.IsEnum || type.IsPrimitive && type != typeof(float) && type != typeof(double))
            return Expression.Equal(original, copy);
        return Expression.Invoke(Expression.Field(null, typeof(StoredSame<>).MakeGenericType(type), nameof(StoredSame<>.Of)), original, copy);
    }

    public static Func<T, T, bool> Make<T>()
    {
        Type type = typeof(T);
        if (StoredPlan.IsPlain(type) || typeof(Delegate).IsAssignableFrom(type))
            return EqualityComparer<T>.Default.Equals;
        if (typeof(EngineObject).IsAssignableFrom(type))
            return static (original, copy) => ReferenceEquals(original is EngineObject { Copy: T twin } ? twin : original, copy);
        if (typeof(SignalBase).IsAssignableFrom(type))
            return static (original, copy) => SignalBase.Same((SignalBase?)(object?)original, (SignalBase?)(object?)copy);
        if (type == typeof(Gradient))
            return static (original, copy) => SameKeys((Gradient?)(object?)original, (Gradient?)(object?)copy);
        if (type.IsArray)
            return Generic<T>(nameof(Arrays), type.GetElementType()!);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            return Generic<T>(nameof(Lists), type.GetGenericArguments()[0]);
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return Generic<T>(nameof(Optionals), inner);
        if (type.IsValueType)
            return Compile<Func<T, T, bool>>(type, type);
        return static (original, copy) => SameRecords(original, copy);
    }

    private static Func<T, T, bool> Generic<T>(string method, Type element) =>
        typeof(StoredComparisons).GetMethod(method, BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(element).CreateDelegate<Func<T, T, bool>>();

    private static bool Arrays<E>(E[]? original, E[]? copy) =>
        original is null || copy is null ? original is null && copy is null : Spans<E>(original, copy);

    private static bool Lists<E>(List<E>? original, List<E>? copy) =>
        original is null || copy is null ? original is null && copy is null : Spans<E>(CollectionsMarshal.AsSpan(original), CollectionsMarshal.AsSpan(copy));

    private static bool Spans<E>(ReadOnlySpan<E> original, ReadOnlySpan<E> copy)
    {
        if (original.Length != copy.Length)
            return false;
        for (int i = 0; i < copy.Length; i++)
        {
            if (!StoredSame<E>.Of(original[i], copy[i]))
                return false;
        }

        return true;
    }

    private static bool Optionals<E>(E? original, E? copy) where E : struct =>
        original.HasValue == copy.HasValue && (!original.HasValue || StoredSame<E>.Of(original.GetValueOrDefault(), copy.GetValueOrDefault()));

    private static bool SameKeys(Gradient? original, Gradient? copy) => original is null || copy is null
        ? original is null && copy is null
        : CollectionsMarshal.AsSpan(original.Keys).SequenceEqual(CollectionsMarshal.AsSpan(copy.Keys));

    private static bool SameRecords(object? original, object? copy)
    {
        if (original is null || copy is null)
            return original is null && copy is null;
        if (original.GetType() != copy.GetType())
            return false;
        // The same guard against reference cycles as in StoredCopies.
        RuntimeHelpers.EnsureSufficientExecutionStack();
        return records.GetOrAdd(original.GetType(), static type => Compile<Func<object, object, bool>>(type, typeof(object)))(original, copy);
    }

    private static TFunction Compile<TFunction>(Type type, Type parameterType) where TFunction : Delegate
    {
        ParameterExpression original = Expression.Parameter(parameterType), copy = Expression.Parameter(parameterType);
        Expression same = Expression.Constant(true);
        foreach (StoredMember member in StoredPlan.Of(type).Members)
            same = Expression.AndAlso(same, Same(Expression.Field(Typed(original), member.Field), Expression.Field(Typed(copy), member.Field)));
        return Expression.Lambda<TFunction>(same, original, copy).Compile();

        Expression Typed(Expression value) => type == parameterType ? value : Expression.Convert(value, type);
    }
}
