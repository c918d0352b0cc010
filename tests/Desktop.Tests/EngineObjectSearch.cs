/*
 * Walks the object graph from the static fields of an assembly's types. Visit(Assembly) picks the
 * types, including closed generic ones, and Visit(Type) reads their static fields. Add sorts each
 * value into a find, something to ignore or something to open, and Search opens queued values and
 * passes their contents back to Add. The sets of visited types and seen objects last for the
 * lifetime of the instance, so several assemblies can be visited in turn and shared objects are
 * opened once.
 */
using System.Collections;
using System.Reflection;
using Engine.Scene;

namespace Desktop.Tests;

/// <summary>Finds the engine objects that static fields hold, directly or through delegates, collections and the fields of other objects.</summary>
internal sealed class EngineObjectSearch
{
    /// <summary>
    /// Inherited fields are excluded, because private fields of a base class aren't returned for a
    /// derived type. The callers walk the base types themselves.
    /// </summary>
    private const BindingFlags Declared = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>
    /// Compares by identity: cycles end, and distinct objects that call themselves equal are still
    /// both searched.
    /// </summary>
    private readonly HashSet<object> seen = new(ReferenceEqualityComparer.Instance);
    private readonly HashSet<Type> visited = [];
    private readonly Queue<(object Value, string Path)> open = new();

    /// <summary>The path from the static field to each object, without duplicates.</summary>
    public SortedSet<string> Found { get; } = [];

    public void Visit(Assembly assembly)
    {
        Type[] types = assembly.GetTypes();
        foreach (Type type in types)
        {
            // The statics of a generic type exist once per type argument, and its derived classes name those arguments.
            for (Type? each = type; each != null && each.Assembly != typeof(object).Assembly; each = each.BaseType)
                Visit(each);
            if (!AcceptsAnyClass(type))
                continue;
            // Tries the assembly's own classes as arguments. Static classes, abstract and sealed
            // in metadata, can't be type arguments and would make MakeGenericType fail.
            foreach (Type argument in types.Where(argument => argument is { IsClass: true, ContainsGenericParameters: false } && !(argument.IsAbstract && argument.IsSealed)))
                Visit(type.MakeGenericType(argument));
        }
    }

    // Reading a field would run a static constructor, which may subscribe to events.
    private static bool AcceptsAnyClass(Type type) =>
        type is { IsGenericTypeDefinition: true, TypeInitializer: null }
        && type.GetGenericArguments() is [{ GenericParameterAttributes: GenericParameterAttributes.ReferenceTypeConstraint } parameter]
        && parameter.GetGenericParameterConstraints().Length == 0;

    private void Visit(Type type)
    {
        // An open generic type has no static values to read. The set also stops repeats, since
        // many types share a base.
        if (type.ContainsGenericParameters || !visited.Add(type))
            return;
        foreach (FieldInfo field in type.GetFields(Declared | BindingFlags.Static))
        {
            // Constants can't hold an object, and pointers can't be followed.
            if (!field.IsLiteral && !field.FieldType.IsPointer)
                Add(field.GetValue(null), $"{type}.{field.Name}");
        }

        // Empties the queue before the next type is read. A queue instead of recursion keeps long
        // chains of objects from overflowing the stack and finds short paths first.
        while (open.TryDequeue(out var next))
            Search(next.Value, next.Path);
    }

    private void Add(object? value, string path)
    {
        if (value is null or string or Pointer || value.GetType().IsPrimitive || value.GetType().IsEnum)
            return;
        // A find is recorded but not opened, so what it holds itself isn't reported. It also isn't
        // marked as seen, so each path that leads to it is listed.
        if (value is EngineObject)
            Found.Add($"{path}: {value.GetType()}");
        else if (value.GetType().IsValueType || seen.Add(value))
            open.Enqueue((value, path));
    }

    private void Search(object value, string path)
    {
        Type type = value.GetType();
        switch (value)
        {
            // A delegate with several targets is split, and each part comes back as a single one.
            case Delegate { HasSingleTarget: false } several:
                foreach (Delegate each in several.GetInvocationList())
                    Add(each, path);
                return;
            case Delegate single:
                // The target is null for a static method, which Add ignores. For a lambda it is
                // the closure, whose fields are searched next.
                Add(single.Target, $"{path} → {single.Method.DeclaringType?.Name}.{single.Method.Name}");
                return;
            case Array array:
                if (!type.GetElementType()!.IsPrimitive && !type.GetElementType()!.IsPointer)
                {
                    // The path has no index, so elements of the same type merge into one line of
                    // Found.
                    foreach (object? element in array)
                        Add(element, path + "[]");
                }

                return;
        }

        // Of the class library only what holds objects of others: collections, tasks, boxes.
        if (type.Assembly == typeof(object).Assembly && !type.IsGenericType && value is not IEnumerable)
            return;
        for (Type? each = type; each != null && each != typeof(object); each = each.BaseType)
        {
            foreach (FieldInfo field in each.GetFields(Declared | BindingFlags.Instance))
            {
                if (!field.FieldType.IsPointer && !field.FieldType.IsPrimitive)
                    Add(field.GetValue(value), $"{path}.{field.Name}");
            }
        }
    }
}
