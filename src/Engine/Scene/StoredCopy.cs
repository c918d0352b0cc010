using System.Reflection;
using System.Runtime.CompilerServices;

namespace Engine.Scene;

/// <summary>Caches the function that copies a stored value of type <typeparamref name="T"/> into a clone.</summary>
internal static class StoredCopy<T>
{
    public static readonly Func<T, T> Of = StoredCopies.Make<T>();
}

internal static class StoredCopies
{
    public static Func<T, T> Make<T>()
    {
        Type type = typeof(T);
        if (StoredPlan.IsPlain(type))
            return static value => value;
        if (typeof(EngineObject).IsAssignableFrom(type))
            return static value => value is EngineObject { Copy: T copy } ? copy : value;
        if (typeof(SignalBase).IsAssignableFrom(type))
            return static value => (T)(object)SignalBase.CopyInto((SignalBase?)(object?)value, null)!;
        if (type == typeof(Gradient))
            return static value => (T)(object)Gradient((Gradient?)(object?)value)!;
        if (type.IsArray)
            return Generic<T>(nameof(Array), type.GetElementType()!);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            return Generic<T>(nameof(List), type.GetGenericArguments()[0]);
        return static value => value is null ? value : (T)Record(value);
    }

    private static Func<T, T> Generic<T>(string method, Type element) =>
        typeof(StoredCopies).GetMethod(method, BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(element).CreateDelegate<Func<T, T>>();

    private static E[]? Array<E>(E[]? from)
    {
        if (from == null)
            return null;
        var copy = new E[from.Length];
        for (int i = 0; i < copy.Length; i++)
            copy[i] = StoredCopy<E>.Of(from[i]);
        return copy;
    }

    private static List<E>? List<E>(List<E>? from)
    {
        if (from == null)
            return null;
        var copy = new List<E>(from.Count);
        foreach (E value in from)
            copy.Add(StoredCopy<E>.Of(value));
        return copy;
    }

    private static Gradient? Gradient(Gradient? from)
    {
        if (from == null)
            return null;
        var copy = new Gradient();
        copy.Keys.AddRange(from.Keys);
        return copy;
    }

    private static object Record(object from)
    {
        // Turn a reference cycle into a catchable exception instead of a stack overflow.
        RuntimeHelpers.EnsureSufficientExecutionStack();
        StoredPlan plan = StoredPlan.Of(from.GetType());
        object copy = from.GetType().IsValueType ? RuntimeHelpers.GetUninitializedObject(from.GetType()) : plan.Make();
        plan.Copy(from, copy);
        return copy;
    }
}
