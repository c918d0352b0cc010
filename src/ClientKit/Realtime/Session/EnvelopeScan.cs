using System.Text.Unicode;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Checks an envelope's module without allocating. Nearly every frame goes to the handlers, so a full parse here would be wasted.</summary>
internal static class EnvelopeScan
{
    private const int Varint = 0, Fixed64 = 1, LengthDelimited = 2, Fixed32 = 5;

    /// <summary>True if the frame is a well-formed envelope for a module other than "net". False means that it needs a full parse.</summary>
    public static bool IsNotNet(ReadOnlySpan<byte> frame)
    {
        bool isNet = false;
        while (frame.Length > 0)
        {
            if (!TryReadField(ref frame, out ulong field, out ReadOnlySpan<byte> block))
                return false;
            // PvData's fields: 1 is requestId, 2 module, 4 data, 5 appId.
            if (field is 1 or 2 or 5 && !Utf8.IsValid(block) || field == 4 && !IsPayload(block))
                return false;
            if (field == 2)
                isNet = block.SequenceEqual("net"u8);
        }

        return !isNet;
    }

    private static bool IsPayload(ReadOnlySpan<byte> bytes)
    {
        while (bytes.Length > 0)
        {
            if (!TryReadField(ref bytes, out ulong field, out ReadOnlySpan<byte> block) || field == 1 && !Utf8.IsValid(block))
                return false;
        }

        return true;
    }

    /// <summary>Reads the next protobuf field and advances the span. <paramref name="field"/> is 0 unless the field is length-delimited.</summary>
    private static bool TryReadField(ref ReadOnlySpan<byte> bytes, out ulong field, out ReadOnlySpan<byte> block)
    {
        block = default;
        field = 0;
        if (!TryReadVarint(ref bytes, out ulong tag) || tag is < 8 or > uint.MaxValue)
            return false;
        ulong length;
        switch (tag & 7)
        {
            case Varint:
                return TryReadVarint(ref bytes, out _);
            case Fixed64:
                length = 8;
                break;
            case Fixed32:
                length = 4;
                break;
            case LengthDelimited when TryReadVarint(ref bytes, out length):
                field = tag >> 3;
                break;
            default:
                return false;
        }

        if (length > (ulong)bytes.Length)
            return false;
        block = bytes[..(int)length];
        bytes = bytes[(int)length..];
        return true;
    }

    private static bool TryReadVarint(ref ReadOnlySpan<byte> bytes, out ulong number)
    {
        if (bytes is [< 0x80, ..])
        {
            number = bytes[0];
            bytes = bytes[1..];
            return true;
        }

        return TryReadMultiByteVarint(ref bytes, out number);
    }

    private static bool TryReadMultiByteVarint(ref ReadOnlySpan<byte> bytes, out ulong number)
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
