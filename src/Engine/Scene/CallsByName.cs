using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;
using Engine.Application;

namespace Engine.Scene;

/// <summary>Invokes component methods by name, through reflection.</summary>
internal static class CallsByName
{
    private const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly ConcurrentDictionary<(Type, string), MethodInfo[]> known = new();

    /// <summary>Invokes the overload that accepts the argument, or else the parameterless one. Returns false if there is neither.</summary>
    /// <remarks>An exception from the method is logged, and the result is still true.</remarks>
    public static bool Invoke(Component target, string name, object? argument, out object? result)
    {
        result = null;
        if (Choose(target.GetType(), name, argument, out object?[]? arguments) is not { } method)
            return false;
        try
        {
            result = method.Invoke(target, BindingFlags.DoNotWrapExceptions, null, arguments, null);
        }
        catch (Exception e)
        {
            Log.Exception(e, target);
        }

        return true;
    }

    /// <summary>Returns the type's instance methods with this name, most derived first.</summary>
    public static MethodInfo[] Named(Type type, string name) => known.GetOrAdd((type, name), static key =>
    {
        var methods = new List<MethodInfo>();
        for (Type? t = key.Item1; t != null && t != typeof(object); t = t.BaseType)
        {
            // Non-public methods of engine classes must not be callable by name.
            bool isHidden = t.Assembly == typeof(CallsByName).Assembly;
            foreach (MethodInfo method in t.GetMethods(Own))
            {
                if (method.Name == key.Item2 && (method.IsPublic || !isHidden) && !method.ContainsGenericParameters
                    && !methods.Exists(known => known.GetBaseDefinition() == method.GetBaseDefinition()))
                    methods.Add(method);
            }
        }

        return [.. methods];
    });

    private static MethodInfo? Choose(Type type, string name, object? argument, out object?[]? arguments)
    {
        arguments = null;
        MethodInfo? plain = null, loose = null, fitting = null;
        foreach (MethodInfo method in Named(type, name))
        {
            ParameterInfo[] parameters = method.GetParameters();
            if (parameters.Length == 0)
            {
                plain ??= method;
            }
            else if (parameters.Length == 1)
            {
                Type wanted = parameters[0].ParameterType;
                if (argument != null && wanted.IsInstanceOfType(argument))
                {
                    // Prefer the overload with the most specific parameter type.
                    if (fitting == null || wanted.IsSubclassOf(fitting.GetParameters()[0].ParameterType))
                        fitting = method;
                }
                else if (loose == null && TryConvert(argument, wanted, out object? converted))
                    (loose, arguments) = (method, [converted]);
            }
        }

        if (fitting != null)
        {
            arguments = [argument];
            return fitting;
        }

        if (loose == null || argument == null && plain != null)
            (loose, arguments) = (plain, null);
        return loose;
    }

    /// <summary>Converts a numeric argument to the parameter type: content files and native code don't pass the exact type.</summary>
    private static bool TryConvert(object? argument, Type wanted, out object? converted)
    {
        converted = argument;
        if (argument == null)
            return !wanted.IsValueType || Nullable.GetUnderlyingType(wanted) != null;
        if (argument is not (int or long or short or byte or uint or double or float))
            return false;
        try
        {
            if (wanted.IsEnum && argument is int or long or short or byte or uint)
                converted = Enum.ToObject(wanted, argument);
            else if (wanted == typeof(float) || wanted == typeof(double)
                || argument is not (double or float) && (wanted == typeof(int) || wanted == typeof(long)))
                converted = Convert.ChangeType(argument, wanted, CultureInfo.InvariantCulture);
            else
                return false;
            return true;
        }
        catch (OverflowException)
        {
            return false;
        }
    }
}
