using System.Reflection;
using Engine.Application;

namespace Engine.Scene;

/// <summary>The base class of signals. Holds the listeners added in code and the component methods bound in content files.</summary>
public abstract class SignalBase
{
    private Delegate? listeners;

    private protected SignalBase() { }

    /// <summary>The component methods bound in a content file.</summary>
    internal List<SignalBinding>? Bindings { get; set; }

    /// <summary>The types of the signal's arguments.</summary>
    private protected abstract Type[] Arguments { get; }

    private protected Delegate? Listeners { get => listeners; set => listeners = value; }

    /// <summary>Removes all listeners, including the bindings from content files.</summary>
    public void Clear()
    {
        Listeners = null;
        Bindings = null;
    }

    /// <summary>Copies a signal's bindings into <paramref name="to"/>, creating it if necessary. Listeners added in code are not copied.</summary>
    internal static SignalBase? CopyInto(SignalBase? from, SignalBase? to)
    {
        if (from == null)
            return to;
        if (to?.GetType() != from.GetType())
            to = (SignalBase)StoredPlan.Of(from.GetType()).Make();
        to.Bindings = from.Bindings?.ConvertAll(static binding => new SignalBinding((Component?)(binding.Target?.Copy ?? binding.Target), binding.Method));
        return to;
    }

    /// <summary>Invokes the bindings, then the listeners. <paramref name="split"/> boxes the arguments for the bindings.</summary>
    private protected void Call<L, V>(V values, Action<L, V> call, Func<V, object?[]> split) where L : Delegate
    {
        Delegate? round = listeners;
        if (Bindings is { Count: > 0 } bindings)
            CallBindings([.. bindings], split(values));
        Callbacks.Run(ref listeners, round, (call, values), static (listener, state) => state.call((L)listener, state.values));
    }

    private void CallBindings(SignalBinding[] bindings, object?[] arguments)
    {
        foreach (SignalBinding binding in bindings)
        {
            if (binding.Target == null || Bindings?.Contains(binding) != true)
                continue;
            try
            {
                if (binding.Find(Arguments) is not { } method)
                    Log.Error($"{binding.Target.GetType().Name} has no method {binding.Method} that matches the signal's arguments.", binding.Target);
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

/// <summary>A component method, identified by name, that a signal invokes.</summary>
internal sealed class SignalBinding(Component? target, string method)
{
    private MethodInfo? found;

    public Component? Target { get; } = target;
    public string Method { get; } = method;

    /// <summary>Finds the overload whose parameters match the signal's argument types exactly, or else the parameterless one.</summary>
    public MethodInfo? Find(Type[] arguments)
    {
        if (found != null)
            return found;
        MethodInfo[] named = CallsByName.Named(Target!.GetType(), Method);
        return found = Array.Find(named, method => method.GetParameters().Select(parameter => parameter.ParameterType).SequenceEqual(arguments))
            ?? Array.Find(named, method => method.GetParameters().Length == 0);
    }
}
