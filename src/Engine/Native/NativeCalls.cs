using System.Reflection;

namespace Engine.Native;

/// <summary>Resolves methods by exact name and argument types, as a native bridge does.</summary>
internal static class NativeCalls
{
    public static MethodInfo? Find(Type type, string name, object?[] arguments)
    {
        MethodInfo? wider = null;
        foreach (MemberInfo member in type.GetMember(name, MemberTypes.Method,
            BindingFlags.Public | BindingFlags.Instance | BindingFlags.Static | BindingFlags.FlattenHierarchy))
        {
            var method = (MethodInfo)member;
            ParameterInfo[] parameters = method.GetParameters();
            if (parameters.Length != arguments.Length)
                continue;
            Fit worst = Fit.Exact;
            for (int i = 0; i < parameters.Length && worst != Fit.None; i++)
                worst = (Fit)Math.Max((int)worst, (int)FitOf(arguments[i], parameters[i].ParameterType));
            if (worst == Fit.Exact)
                return method;
            if (worst == Fit.Wider)
                wider ??= method;
        }

        return wider;
    }

    public static object? Run(MethodInfo method, object target, object?[] arguments) =>
        method.Invoke(target, BindingFlags.DoNotWrapExceptions, null, arguments, null);

    public static string Describe(object?[] arguments) => string.Join(", ", arguments.Select(argument => argument?.GetType().Name ?? "null"));

    private static Fit FitOf(object? argument, Type wanted)
    {
        if (argument == null)
            return wanted.IsValueType && Nullable.GetUnderlyingType(wanted) == null ? Fit.None : Fit.Exact;
        if (wanted == argument.GetType() || !wanted.IsValueType && wanted != typeof(object) && wanted.IsInstanceOfType(argument))
            return Fit.Exact;
        bool isWider = wanted == typeof(object)
            || argument is int && (wanted == typeof(long) || wanted == typeof(float) || wanted == typeof(double))
            || argument is float && wanted == typeof(double);
        return isWider ? Fit.Wider : Fit.None;
    }

    private enum Fit
    {
        Exact,
        Wider,
        None,
    }
}
