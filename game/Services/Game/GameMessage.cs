using System.Buffers.Binary;

namespace Services.Game;

/// <summary>A message between a game client and its server.</summary>
/// <param name="Id">What it is about.</param>
/// <param name="Sequence">The client's number for it; an answer repeats it.</param>
/// <param name="ServerId">The server in the kingdom that it concerns.</param>
/// <param name="Body">Whatever the game puts there.</param>
public sealed record GameMessage(ushort Id, int Sequence, ushort ServerId, byte[] Body)
{
    private const int ClientHead = 8, ServerHead = 24;

    /// <summary>Reads what a client sent, without the length in front.</summary>
    public static GameMessage Read(ReadOnlySpan<byte> frame) => new(
        BinaryPrimitives.ReadUInt16LittleEndian(frame), BinaryPrimitives.ReadInt32LittleEndian(frame[2..]),
        BinaryPrimitives.ReadUInt16LittleEndian(frame[6..]), frame[ClientHead..].ToArray());

    /// <summary>Writes it as the server sends it, with its length in front.</summary>
    public byte[] Write(int serverSequence)
    {
        byte[] frame = new byte[ServerHead + Body.Length];
        BinaryPrimitives.WriteInt32LittleEndian(frame, frame.Length);
        BinaryPrimitives.WriteUInt16LittleEndian(frame.AsSpan(4), Id);
        BinaryPrimitives.WriteInt32LittleEndian(frame.AsSpan(6), Sequence);
        BinaryPrimitives.WriteInt32LittleEndian(frame.AsSpan(10), serverSequence);
        BinaryPrimitives.WriteInt64LittleEndian(frame.AsSpan(14), DateTimeOffset.UtcNow.ToUnixTimeMilliseconds());
        BinaryPrimitives.WriteUInt16LittleEndian(frame.AsSpan(22), ServerId);
        Body.CopyTo(frame, ServerHead);
        return frame;
    }
}
