namespace GAS.Runtime;

/// <summary>
/// Holds back the change events of current values until all attributes that are computed from each other have settled, so that no listener sees an outdated
/// one. Main thread only.
/// </summary>
internal static class AttributeChanges
{
    private static readonly List<AttributeBase> changed = [];
    private static bool isHeld;

    public static void Add(AttributeBase attribute) => changed.Add(attribute);

    /// <summary>Invokes listeners during a computation. Changes that they make themselves are reported before their call returns, as usual.</summary>
    public static void Run<TCallback, TState>(ref TCallback? callbacks, TState state, Action<TCallback, TState> invoke) where TCallback : Delegate
    {
        bool wasHeld = isHeld;
        isHeld = false;
        Callbacks.Run(ref callbacks, state, invoke);
        isHeld = wasHeld;
    }

    /// <summary>Begins a computation. Disposing the outermost one reports its changes.</summary>
    public static Scope Hold() => new();

    public readonly ref struct Scope : IDisposable
    {
        private readonly bool isNested;
        private readonly int start;

        public Scope()
        {
            isNested = isHeld;
            start = changed.Count;
            isHeld = true;
        }

        public void Dispose()
        {
            isHeld = isNested;
            if (isNested)
                return;
            // Listeners may start further computations, which add to the same list and take their part out again.
            for (int i = start; i < changed.Count; i++)
                changed[i].ReportChange();
            changed.RemoveRange(start, changed.Count - start);
        }
    }
}
