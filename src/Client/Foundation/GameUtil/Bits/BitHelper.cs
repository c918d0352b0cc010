using System.Runtime.CompilerServices;
using QUON.GameUtil.ErrCode;

namespace QUON.GameUtil.Bit;

/// <summary>Sets, clears and reads single bits. The top bit of a signed number is its sign.</summary>
public static class BitHelper
{
    public static int BitSetN(ref ulong data, int nBit) => Set(ref data, nBit);
    public static int BitSetN(ref long data, int nBit) => Set(ref data, nBit);
    public static int BitSetN(ref ushort data, int nBit) => Set(ref data, nBit);
    public static int BitSetN(ref short data, int nBit) => Set(ref data, nBit);
    public static int BitSetN(ref uint data, int nBit) => Set(ref data, nBit);
    public static int BitSetN(ref int data, int nBit) => Set(ref data, nBit);
    public static int BitSetN(ref byte data, int nBit) => Set(ref data, nBit);

    public static int BitResetN(ref ulong data, int nBit) => Reset(ref data, nBit);
    public static int BitResetN(ref long data, int nBit) => Reset(ref data, nBit);
    public static int BitResetN(ref ushort data, int nBit) => Reset(ref data, nBit);
    public static int BitResetN(ref short data, int nBit) => Reset(ref data, nBit);
    public static int BitResetN(ref uint data, int nBit) => Reset(ref data, nBit);
    public static int BitResetN(ref int data, int nBit) => Reset(ref data, nBit);
    public static int BitResetN(ref byte data, int nBit) => Reset(ref data, nBit);

    public static bool BitCheck(ulong data, int nBit) => Check(data, nBit);
    public static bool BitCheck(long data, int nBit) => Check(data, nBit);
    public static bool BitCheck(ushort data, int nBit) => Check(data, nBit);
    public static bool BitCheck(short data, int nBit) => Check(data, nBit);
    public static bool BitCheck(uint data, int nBit) => Check(data, nBit);
    public static bool BitCheck(int data, int nBit) => Check(data, nBit);
    public static bool BitCheck(byte data, int nBit) => Check(data, nBit);

    private static int Set<N>(ref N data, int bit) where N : struct, IBinaryInteger<N>
    {
        if (!Has<N>(bit))
            return CErrCode.ERR_BASE_BIT_PARAMETER_ERROR;
        data |= N.One << bit;
        return CErrCode.ERR_CommonSuccess;
    }

    private static int Reset<N>(ref N data, int bit) where N : struct, IBinaryInteger<N>
    {
        if (!Has<N>(bit))
            return CErrCode.ERR_BASE_BIT_PARAMETER_ERROR;
        data &= ~(N.One << bit);
        return CErrCode.ERR_CommonSuccess;
    }

    private static bool Check<N>(N data, int bit) where N : struct, IBinaryInteger<N> =>
        Has<N>(bit) && (data & (N.One << bit)) != N.Zero;

    private static bool Has<N>(int bit) => (uint)bit < Unsafe.SizeOf<N>() * 8;
}
