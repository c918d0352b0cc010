using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;

namespace Engine.Scene;

/// <summary>Cached reflection data for a component class.</summary>
internal sealed class ComponentKind
{
    private static readonly ConcurrentDictionary<Type, ComponentKind> known = new();

    private readonly Type type;
    private Func<Component>? make;

    private ComponentKind(Type type)
    {
        this.type = type;
        HasFrame = Overrides("OnFrame");
        HasLateFrame = Overrides("OnLateFrame");
        for (Type? t = type; t != null && t != typeof(Component); t = t.BaseType)
        {
            if (t.IsDefined(typeof(OnePerObjectAttribute), inherit: false))
                OnlyOne = t;
        }
    }

    public bool HasFrame { get; }
    public bool HasLateFrame { get; }

    /// <summary>The class or base class marked with <see cref="OnePerObjectAttribute"/>; null if there is none.</summary>
    public Type? OnlyOne { get; }

    public static ComponentKind Of(Type type) => known.GetOrAdd(type, static type => new(type));

    public Component Make() => (make ??= Factories.Compile<Component>(type))();

    private bool Overrides(string hook) =>
        typeof(StageBehaviour).IsAssignableFrom(type)
        && type.GetMethod(hook, BindingFlags.Instance | BindingFlags.NonPublic, [])!.DeclaringType != typeof(StageBehaviour);
}

/// <summary>Compiles factory delegates for runtime types, which are as fast as <c>new</c>.</summary>
internal static class Factories
{
    public static Func<T> Compile<T>(Type type)
    {
        ConstructorInfo constructor = type.GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, [])
            ?? throw new MissingMethodException($"{type.FullName} needs a constructor without parameters.");
        return Expression.Lambda<Func<T>>(Expression.New(constructor)).Compile();
    }
}
