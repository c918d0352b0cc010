namespace BrennAsset;

/// <summary>Table-driven CRC-32 that processes 16 bytes per step (slicing-by-16).</summary>
internal sealed class SafeProxy
{
    private const uint Polynomial = 0xEDB88320;
    private const int Slices = 16;

    // Table k holds the CRC of each byte value followed by k zero bytes.
    private readonly uint[] table = new uint[Slices * 256];

    public SafeProxy()
    {
        for (uint i = 0; i < 256; i++)
        {
            uint value = i;
            for (int k = 0; k < Slices; k++)
            {
                for (int bit = 0; bit < 8; bit++)
                    value = (value & 1) == 1 ? Polynomial ^ (value >> 1) : value >> 1;
                table[k * 256 + i] = value;
            }
        }
    }

    public uint Append(uint crc, byte[] input, int offset, int length)
    {
        uint current = ~crc;
        ReadOnlySpan<byte> left = input.AsSpan(offset, length);
        uint[] table = this.table;
        while (left.Length >= Slices)
        {
            uint next = 0;
            for (int i = 0; i < Slices; i++)
            {
                byte value = i < 4 ? (byte)(left[i] ^ (current >> (8 * i))) : left[i];
                next ^= table[(Slices - 1 - i) * 256 + value];
            }

            current = next;
            left = left[Slices..];
        }

        foreach (byte value in left)
            current = table[(byte)(current ^ value)] ^ (current >> 8);
        return ~current;
    }
}
