using System.Buffers.Binary;
using System.Security.Cryptography;

namespace BrennAsset;

/// <summary>CRC-32 as a <see cref="HashAlgorithm"/> and for array ranges. The checksum's bytes are little-endian.</summary>
public class CRC32Algorithm : HashAlgorithm
{
    private const uint Residue = 0x2144DF1C;
    private const int Length = sizeof(uint);

    private static readonly SafeProxy _proxy = new();

    private uint currentCrc;

    public CRC32Algorithm() => HashSizeValue = 8 * Length;

    /// <summary>Continues the checksum <paramref name="initial"/> over more data.</summary>
    public static uint Append(uint initial, byte[] input)
    {
        ArgumentNullException.ThrowIfNull(input);
        return _proxy.Append(initial, input, 0, input.Length);
    }

    public static uint Append(uint initial, byte[] input, int offset, int length)
    {
        CheckRange(input, offset, length);
        return _proxy.Append(initial, input, offset, length);
    }

    public static uint Compute(byte[] input) => Append(0, input);

    public static uint Compute(byte[] input, int offset, int length) => Append(0, input, offset, length);

    /// <summary>Overwrites the last four bytes with the checksum of the bytes before them.</summary>
    public static uint ComputeAndWriteToEnd(byte[] input)
    {
        ArgumentNullException.ThrowIfNull(input);
        if (input.Length < Length)
            throw new ArgumentOutOfRangeException(nameof(input), "Input array should be 4 bytes at least");
        return ComputeAndWriteToEnd(input, 0, input.Length - Length);
    }

    /// <summary>Writes the checksum of a range into the four bytes that follow it.</summary>
    public static uint ComputeAndWriteToEnd(byte[] input, int offset, int length)
    {
        CheckRange(input, offset, length);
        if (input.Length - offset - length < Length)
            throw new ArgumentOutOfRangeException(nameof(length), "There is no room after the range for its checksum.");
        uint crc = _proxy.Append(0, input, offset, length);
        BinaryPrimitives.WriteUInt32LittleEndian(input.AsSpan(offset + length), crc);
        return crc;
    }

    public static bool IsValidWithCrcAtEnd(byte[] input)
    {
        ArgumentNullException.ThrowIfNull(input);
        return IsValidWithCrcAtEnd(input, 0, input.Length);
    }

    /// <summary>Whether a range ends with its own checksum.</summary>
    public static bool IsValidWithCrcAtEnd(byte[] input, int offset, int lengthWithCrc)
    {
        CheckRange(input, offset, lengthWithCrc);
        if (lengthWithCrc < Length)
            throw new ArgumentOutOfRangeException(nameof(lengthWithCrc), "Input array should be 4 bytes at least");
        return _proxy.Append(0, input, offset, lengthWithCrc) == Residue;
    }

    public override void Initialize() => currentCrc = 0;

    protected override void HashCore(byte[] array, int ibStart, int cbSize) => currentCrc = _proxy.Append(currentCrc, array, ibStart, cbSize);

    protected override byte[] HashFinal()
    {
        var value = new byte[Length];
        BinaryPrimitives.WriteUInt32LittleEndian(value, currentCrc);
        return value;
    }

    private static void CheckRange(byte[] input, int offset, int length)
    {
        ArgumentNullException.ThrowIfNull(input);
        if (offset < 0 || length < 0 || length > input.Length - offset)
            throw new ArgumentOutOfRangeException(nameof(length), $"{length} bytes from {offset} on are not in an array of {input.Length}.");
    }
}
