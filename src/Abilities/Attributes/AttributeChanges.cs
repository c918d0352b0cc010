namespace GAS.Runtime;

/// <summary>
/// Holds back the change events of current values until all attributes that are computed from each other have settled, so that no listener sees an outdated
/// one. Main thread only.
/// </summary>
internal static class AttributeChanges
{
    private static readonly List<Change> changes = [];
    private static bool isHeld;

    public static void Add(AttributeBase attribute, float old, float value) => changes.Add(new Change(attribute, old, value));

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

    private static void Report(int index, int start)
    {
        Change change = changes[index];
        if (change.Attribute == null)
            return;
        changes[index] = default;
        // A listener may change an attribute again whose earlier changes are still waiting. They come first.
        for (int earlier = 0; earlier < start; earlier++)
        {
            if (changes[earlier].Attribute == change.Attribute)
                Report(earlier, start: 0);
        }

        change.Attribute.RaiseCurrentValueChanged(change.Old, change.Value);
    }

    public readonly ref struct Scope : IDisposable
    {
        private readonly bool isNested;
        private readonly int start;

        public Scope()
        {
            isNested = isHeld;
            start = changes.Count;
            isHeld = true;
        }

        public void Dispose()
        {
            isHeld = isNested;
            if (isNested)
                return;
            // Listeners may start further computations, which add to the same list and take their part out again.
            for (int i = start; i < changes.Count; i++)
                Report(i, start);
            changes.RemoveRange(start, changes.Count - start);
        }
    }

    private readonly record struct Change(AttributeBase? Attribute, float Old, float Value);
}
