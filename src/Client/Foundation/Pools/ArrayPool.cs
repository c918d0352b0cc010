using Engine.Application;

namespace QUON.Util;

/// <summary>A thread-safe pool of power-of-two arrays and short exact-length arrays. Contents are not cleared.</summary>
public static class ArrayPool<T>
{
    private const int MaximumExactArrayLength = 256;
    private const int HighestClaimedPower = 29;

    private static readonly Stack<T[]>?[] pool = new Stack<T[]>?[31];
    private static readonly Stack<T[]>?[] exactPool = new Stack<T[]>?[MaximumExactArrayLength + 1];
    private static readonly HashSet<T[]> inPool = [];

    static ArrayPool() => App.Ended += static () =>
    {
        lock (pool)
        {
            Array.Clear(pool);
            Array.Clear(exactPool);
            inPool.Clear();
        }
    };

    /// <summary>Rents an array with the length rounded up to a power of two. Return it with <see cref="Release"/>.</summary>
    public static T[] Claim(int minimumLength)
    {
        if (minimumLength <= 0)
            return ClaimWithExactLength(0);
        if (minimumLength > 1 << HighestClaimedPower)
            throw new ArgumentException("Too high minimum length");
        int power = BitOperations.Log2(BitOperations.RoundUpToPowerOf2((uint)minimumLength));
        return PopFrom(pool, power) ?? new T[1 << power];
    }

    public static T[] ClaimWithExactLength(int length)
    {
        if (BitOperations.IsPow2(length))
            return Claim(length);
        return length > MaximumExactArrayLength ? new T[length] : PopFrom(exactPool, length) ?? new T[length];
    }

    /// <summary>Returns an array and nulls the reference; throws when it is already pooled. Long non-power-of-two arrays are dropped.</summary>
    public static void Release(ref T[]? array, bool allowNonPowerOfTwo = false)
    {
        if (array == null)
            return;
        // A covariant array would throw when its next user stores a plain T.
        if (array.GetType() != typeof(T[]))
        {
            throw new ArgumentException(
                $"Expected array type {typeof(T[]).Name} but found {array.GetType().Name}\nAre you using the correct generic class?\n");
        }

        bool isPower = BitOperations.IsPow2(array.Length);
        if (!isPower && array.Length != 0 && !allowNonPowerOfTwo)
            throw new ArgumentException("Length is not a power of 2");

        if (isPower)
            PushTo(pool, BitOperations.Log2((uint)array.Length), array);
        else if (array.Length <= MaximumExactArrayLength)
            PushTo(exactPool, array.Length, array);
        array = null;
    }

    private static T[]? PopFrom(Stack<T[]>?[] stacks, int index)
    {
        lock (pool)
        {
            if (stacks[index] is not { Count: > 0 } stack)
                return null;
            T[] array = stack.Pop();
            inPool.Remove(array);
            return array;
        }
    }

    private static void PushTo(Stack<T[]>?[] stacks, int index, T[] array)
    {
        lock (pool)
        {
            if (!inPool.Add(array))
                throw new InvalidOperationException("You are trying to pool an array twice. Please make sure that you only pool it once.");
            (stacks[index] ??= new Stack<T[]>()).Push(array);
        }
    }
}
