using System.Collections;

namespace QUONNetwork;

/// <summary>A resizable set of bits.</summary>
public class BitSet
{
    public const int BitLen = 32;
    public const int BitLenShift = 5;

    private BitArray bits = null!;

    /// <summary>Call <see cref="Resize"/> before any other member.</summary>
    public BitSet() { }

    public BitSet(uint numBits) => Resize(numBits);

    /// <summary>Shares the other set's storage instead of copying it.</summary>
    public BitSet(BitSet bs) => bits = bs.bits;

    public void Resize(uint numBits) => bits = new BitArray((int)numBits);

    /// <summary>Resizes the set, keeping existing bits and setting new ones to <paramref name="value"/>.</summary>
    public void ResizeNoReset(uint numBits, bool value)
    {
        var resized = new BitArray((int)numBits, value);
        for (int i = 0; i < Math.Min(resized.Length, bits.Length); i++)
            resized[i] = bits[i];
        bits = resized;
    }

    public void Clear() => bits.SetAll(false);

    public void ClearAll() => Clear();

    public void SetAll() => bits.SetAll(true);

    public int Size() => bits.Length;

    public bool Get(int biteIndex) => bits[biteIndex];

    /// <summary>Sets a bit; an index out of range is ignored.</summary>
    public void set(int biteIndex, bool value)
    {
        if (biteIndex >= 0 && biteIndex < bits.Length)
            bits[biteIndex] = value;
    }

    public void Set(int biteIndex) => set(biteIndex, true);

    public void Clear(int biteIndex) => set(biteIndex, false);

    public bool GetFromUint(uint uintNumber, int biteIndex) => (uint)biteIndex < BitLen && (uintNumber >> biteIndex & 1) != 0;

    /// <summary>Copies the low bits of a number into the set, lowest first. Does nothing unless they all fit.</summary>
    public void SetUint(uint uintNumber, int startIndex, int BitCount)
    {
        if (BitCount <= 0 || startIndex < 0 || (long)startIndex + BitCount > bits.Length)
            return;
        for (int i = 0; i < BitCount; i++)
            bits[startIndex + i] = GetFromUint(uintNumber, i);
    }

    /// <summary>Modifies the left operand in place and returns it.</summary>
    public static BitSet operator &(BitSet a, BitSet b)
    {
        a.bits.And(b.bits);
        return a;
    }

    /// <inheritdoc cref="operator &amp;(BitSet, BitSet)"/>
    public static BitSet operator |(BitSet a, BitSet b)
    {
        a.bits.Or(b.bits);
        return a;
    }

    /// <inheritdoc cref="operator &amp;(BitSet, BitSet)"/>
    public static BitSet operator ^(BitSet a, BitSet b)
    {
        a.bits.Xor(b.bits);
        return a;
    }

    /// <summary>Compares only up to the length of the shorter set.</summary>
    public static bool operator ==(BitSet? a, BitSet? b) => a is null || b is null ? ReferenceEquals(a, b) : a.CompareRestrict(b);

    public static bool operator !=(BitSet? a, BitSet? b) => !(a == b);

    public void Flip() => bits.Not();

    /// <inheritdoc cref="operator ==(BitSet?, BitSet?)"/>
    public bool CompareRestrict(BitSet bs)
    {
        for (int i = 0; i < Math.Min(bits.Length, bs.bits.Length); i++)
        {
            if (bits[i] != bs.bits[i])
                return false;
        }

        return true;
    }

    /// <summary>False for an empty set.</summary>
    public bool AllSet() => bits.Length > 0 && bits.HasAllSet();

    /// <inheritdoc cref="AllSet"/>
    public bool AllCleared() => bits.Length > 0 && !bits.HasAnySet();

    public BitArray GetVector() => bits;

    public string BitsToString() => bits.ToString()!;

    public override bool Equals(object? obj) => ReferenceEquals(this, obj);

    public override int GetHashCode() => System.Runtime.CompilerServices.RuntimeHelpers.GetHashCode(this);
}
