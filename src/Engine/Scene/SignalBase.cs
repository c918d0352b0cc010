using System.Reflection;
using Engine.Application;

namespace Engine.Scene;

/// <summary>What all signals share: bindings to methods of components, which content files can hold.</summary>
public abstract class SignalBase
{
    private protected SignalBase() { }

    /// <summary>The methods that content files name.</summary>
    internal List<SignalBinding>? Bindings { get; set; }

    /// <summary>The types of the values that it hands over.</summary>
    private protected abstract Type[] Arguments { get; }

    private protected Delegate? Listeners { get; set; }

    /// <summary>Takes off all listeners, those of content files too.</summary>
    public void Clear()
    {
        Listeners = null;
        Bindings = null;
    }

    /// <summary>Copies the bindings of a signal into another one, made when missing; listeners added by code stay behind.</summary>
    internal static SignalBase? CopyInto(SignalBase? from, SignalBase? to)
    {
        if (from == null)
            return to;
        if (to?.GetType() != from.GetType())
            to = (SignalBase)StoredPlan.Of(from.GetType()).Make();
        to.Bindings = from.Bindings?.ConvertAll(static binding => new SignalBinding((Component?)(binding.Target?.Copy ?? binding.Target), binding.Method));
        return to;
    }

    /// <summary>Calls the bound methods, then the listeners, all as they are now. Bindings take the values one by one.</summary>
    private protected void Call<L, V>(V values, Action<L, V> call, Func<V, object?[]> split) where L : Delegate
    {
        var listeners = (L?)Listeners;
        if (Bindings is { Count: > 0 } bindings)
            CallBindings([.. bindings], split(values));
        foreach (L listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                call(listener, values);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }

    private void CallBindings(SignalBinding[] bindings, object?[] arguments)
    {
        foreach (SignalBinding binding in bindings)
        {
            if (binding.Target == null)
                continue;
            try
            {
                if (binding.Find(Arguments) is not { } method)
                    Log.Error($"{binding.Target.GetType().Name} has no method {binding.Method} that fits the signal.", binding.Target);
                else
                    method.Invoke(binding.Target, BindingFlags.DoNotWrapExceptions, null, method.GetParameters().Length == 0 ? null : arguments, null);
            }
            catch (Exception e)
            {
                Log.Exception(e, binding.Target);
            }
        }
    }
}

/// <summary>A method of a component that a signal calls.</summary>
internal sealed class SignalBinding(Component? target, string method)
{
    private MethodInfo? found;

    public Component? Target { get; } = target;
    public string Method { get; } = method;

    /// <summary>The method that takes the signal's values by their declared types, else the one that takes none.</summary>
    public MethodInfo? Find(Type[] arguments)
    {
        if (found != null)
            return found;
        MethodInfo[] named = CallsByName.Named(Target!.GetType(), Method);
        return found = Array.Find(named, method => method.GetParameters().Select(parameter => parameter.ParameterType).SequenceEqual(arguments))
            ?? Array.Find(named, method => method.GetParameters().Length == 0);
    }
}
