namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Looks at the bytes of an envelope without making a message of them: nearly every frame is for the handlers, which do that themselves.</summary>
internal static class EnvelopeScan
{
    private const int ModuleField = 2, DataField = 4;

    /// <summary>Whether the frame is a whole envelope of another module than "net". When in doubt it says no.</summary>
    public static bool IsNotNet(ReadOnlySpan<byte> frame) => Scan(frame, isEnvelope: true, out bool isNet) && !isNet;

    private static bool Scan(ReadOnlySpan<byte> bytes, bool isEnvelope, out bool isNet)
    {
        isNet = false;
        while (bytes.Length > 0)
        {
            if (!TryReadNumber(ref bytes, out ulong tag) || tag is < 8 or > uint.MaxValue)
                return false;
            ulong length;
            switch (tag & 7)
            {
                case 0 when TryReadNumber(ref bytes, out _):
                    continue;
                case 1:
                    length = 8;
                    break;
                case 2 when TryReadNumber(ref bytes, out length):
                    break;
                case 5:
                    length = 4;
                    break;
                default:
                    return false;
            }

            if (length > (ulong)bytes.Length)
                return false;
            ReadOnlySpan<byte> value = bytes[..(int)length];
            bytes = bytes[(int)length..];
            if (!isEnvelope || (tag & 7) != 2)
                continue;
            if (tag >> 3 == ModuleField)
                isNet = value.SequenceEqual("net"u8);
            else if (tag >> 3 == DataField && !Scan(value, isEnvelope: false, out _))
                return false;
        }

        return true;
    }

    private static bool TryReadNumber(ref ReadOnlySpan<byte> bytes, out ulong number)
    {
        number = 0;
        for (int i = 0; i < bytes.Length && i < 10; i++)
        {
            number |= (ulong)(bytes[i] & 0x7f) << (7 * i);
            if (bytes[i] < 0x80)
            {
                bytes = bytes[(i + 1)..];
                return true;
            }
        }

        return false;
    }
}
