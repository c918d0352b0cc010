namespace GAS.General;

/// <summary>
/// A temporary copy of a collection, for iterating while callbacks modify the original. Copies share one stack per element type, so they
/// can nest and don't allocate. Always dispose it. Main thread only.
/// </summary>
internal readonly ref struct ScratchCopy<T> : IDisposable
{
    private static readonly List<T> copies = new(64);

    private readonly int start, end;

    public ScratchCopy(ICollection<T> original)
    {
        start = copies.Count;
        copies.AddRange(original);
        end = copies.Count;
    }

    public Enumerator GetEnumerator() => new(start, end);

    public void Dispose() => copies.RemoveRange(start, copies.Count - start);

    public ref struct Enumerator(int start, int end)
    {
        private int index = start - 1;

        public readonly T Current => copies[index];

        public bool MoveNext() => ++index < end;
    }
}
