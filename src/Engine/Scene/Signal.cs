namespace Engine.Scene;

/// <summary>An event that content files can bind methods to. Listeners run in order.</summary>
/// <remarks>Those removed during an invocation are not called any more; those added wait for the next one.</remarks>
public class Signal : SignalBase
{
    private protected override Type[] Arguments => [];

    /// <summary>Adds a listener.</summary>
    public void Add(Action a) => Listeners = Delegate.Combine(Listeners, a);

    /// <summary>Removes the last occurrence of a listener.</summary>
    public void Remove(Action a) => Listeners = Delegate.Remove(Listeners, a);

    /// <summary>Invokes the bound methods, then the listeners. An exception is logged and the rest still run.</summary>
    public void Invoke() => Call<Action, int>(0, static (listener, _) => listener(), static _ => []);
}

/// <summary>A <see cref="Signal"/> with one argument.</summary>
/// <typeparam name="A">The argument's type.</typeparam>
public class Signal<A> : SignalBase
{
    private protected override Type[] Arguments => [typeof(A)];

    /// <summary>Adds a listener.</summary>
    public void Add(Action<A> a) => Listeners = Delegate.Combine(Listeners, a);

    /// <summary>Removes the last occurrence of a listener.</summary>
    public void Remove(Action<A> a) => Listeners = Delegate.Remove(Listeners, a);

    /// <summary>Invokes the bound methods, then the listeners. An exception is logged and the rest still run.</summary>
    public void Invoke(A a) => Call<Action<A>, A>(a, static (listener, v) => listener(v), static v => [v]);
}

/// <summary>A <see cref="Signal"/> with two arguments.</summary>
public class Signal<A, B> : SignalBase
{
    private protected override Type[] Arguments => [typeof(A), typeof(B)];

    /// <summary>Adds a listener.</summary>
    public void Add(Action<A, B> a) => Listeners = Delegate.Combine(Listeners, a);

    /// <summary>Removes the last occurrence of a listener.</summary>
    public void Remove(Action<A, B> a) => Listeners = Delegate.Remove(Listeners, a);

    /// <summary>Invokes the bound methods, then the listeners. An exception is logged and the rest still run.</summary>
    public void Invoke(A a, B b) =>
        Call<Action<A, B>, (A, B)>((a, b), static (listener, v) => listener(v.Item1, v.Item2), static v => [v.Item1, v.Item2]);
}

/// <summary>A <see cref="Signal"/> with three arguments.</summary>
public class Signal<A, B, C> : SignalBase
{
    private protected override Type[] Arguments => [typeof(A), typeof(B), typeof(C)];

    /// <summary>Adds a listener.</summary>
    public void Add(Action<A, B, C> a) => Listeners = Delegate.Combine(Listeners, a);

    /// <summary>Removes the last occurrence of a listener.</summary>
    public void Remove(Action<A, B, C> a) => Listeners = Delegate.Remove(Listeners, a);

    /// <summary>Invokes the bound methods, then the listeners. An exception is logged and the rest still run.</summary>
    public void Invoke(A a, B b, C c) =>
        Call<Action<A, B, C>, (A, B, C)>((a, b, c), static (listener, v) => listener(v.Item1, v.Item2, v.Item3), static v => [v.Item1, v.Item2, v.Item3]);
}

/// <summary>A <see cref="Signal"/> with four arguments.</summary>
public class Signal<A, B, C, D> : SignalBase
{
    private protected override Type[] Arguments => [typeof(A), typeof(B), typeof(C), typeof(D)];

    /// <summary>Adds a listener.</summary>
    public void Add(Action<A, B, C, D> a) => Listeners = Delegate.Combine(Listeners, a);

    /// <summary>Removes the last occurrence of a listener.</summary>
    public void Remove(Action<A, B, C, D> a) => Listeners = Delegate.Remove(Listeners, a);

    /// <summary>Invokes the bound methods, then the listeners. An exception is logged and the rest still run.</summary>
    public void Invoke(A a, B b, C c, D d) =>
        Call<Action<A, B, C, D>, (A, B, C, D)>(
            (a, b, c, d),
            static (listener, v) => listener(v.Item1, v.Item2, v.Item3, v.Item4),
            static v => [v.Item1, v.Item2, v.Item3, v.Item4]);
}
