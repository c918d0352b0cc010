using System.Collections;

namespace QUONNetwork;

/// <summary>A set of bits that can be made longer or shorter.</summary>
public class BitSet
{
    public const int BitLen = 32;
    public const int BitLenShift = 5;

    private BitArray Bits = null!;

    /// <summary>Has no bits until it is resized.</summary>
    public BitSet() { }

    public BitSet(uint numBits) => Resize(numBits);

    /// <summary>Shares the bits of another set.</summary>
    public BitSet(BitSet bs) => Bits = bs.Bits;

    public void Resize(uint numBits) => Bits = new BitArray((int)numBits);

    /// <summary>Keeps the bits that fit; new ones get the value.</summary>
    public void ResizeNoReset(uint numBits, bool value)
    {
        var resized = new BitArray((int)numBits, value);
        for (int i = 0; i < Math.Min(resized.Length, Bits.Length); i++)
            resized[i] = Bits[i];
        Bits = resized;
    }

    public void Clear() => Bits.SetAll(false);

    public void ClearAll() => Clear();

    public void SetAll() => Bits.SetAll(true);

    public int Size() => Bits.Length;

    public bool Get(int biteIndex) => Bits[biteIndex];

    /// <summary>Does nothing outside of the set.</summary>
    public void set(int biteIndex, bool value)
    {
        if (biteIndex >= 0 && biteIndex < Bits.Length)
            Bits[biteIndex] = value;
    }

    public void Set(int biteIndex) => set(biteIndex, true);

    public void Clear(int biteIndex) => set(biteIndex, false);

    public bool GetFromUint(uint uintNumber, int biteIndex) => (uint)biteIndex < BitLen && (uintNumber >> biteIndex & 1) != 0;

    /// <summary>Takes bits of a number, the lowest first; does nothing when they don't all fit.</summary>
    public void SetUint(uint uintNumber, int startIndex, int BitCount)
    {
        if (BitCount <= 0 || startIndex < 0 || (long)startIndex + BitCount > Bits.Length)
            return;
        for (int i = 0; i < BitCount; i++)
            Bits[startIndex + i] = GetFromUint(uintNumber, i);
    }

    /// <summary>Changes the first set, and gives it back.</summary>
    public static BitSet operator &(BitSet a, BitSet b)
    {
        a.Bits.And(b.Bits);
        return a;
    }

    /// <inheritdoc cref="operator &amp;(BitSet, BitSet)"/>
    public static BitSet operator |(BitSet a, BitSet b)
    {
        a.Bits.Or(b.Bits);
        return a;
    }

    /// <inheritdoc cref="operator &amp;(BitSet, BitSet)"/>
    public static BitSet operator ^(BitSet a, BitSet b)
    {
        a.Bits.Xor(b.Bits);
        return a;
    }

    /// <summary>Compares as many bits as both have.</summary>
    public static bool operator ==(BitSet? a, BitSet? b) => a is null || b is null ? ReferenceEquals(a, b) : a.CompareRestrict(b);

    public static bool operator !=(BitSet? a, BitSet? b) => !(a == b);

    public void Flip() => Bits.Not();

    /// <inheritdoc cref="operator ==(BitSet?, BitSet?)"/>
    public bool CompareRestrict(BitSet bs)
    {
        for (int i = 0; i < Math.Min(Bits.Length, bs.Bits.Length); i++)
        {
            if (Bits[i] != bs.Bits[i])
                return false;
        }

        return true;
    }

    /// <summary>False for an empty set.</summary>
    public bool AllSet() => Bits.Length > 0 && Bits.HasAllSet();

    /// <inheritdoc cref="AllSet"/>
    public bool AllCleared() => Bits.Length > 0 && !Bits.HasAnySet();

    public BitArray GetVector() => Bits;

    public string BitsToString() => Bits.ToString()!;

    public override bool Equals(object? obj) => ReferenceEquals(this, obj);

    public override int GetHashCode() => System.Runtime.CompilerServices.RuntimeHelpers.GetHashCode(this);
}
