using System.Buffers.Binary;

namespace Services.Game;

/// <summary>A message between a game client and its server.</summary>
/// <param name="Id">The message type.</param>
/// <param name="Sequence">The client's sequence number, which a reply repeats.</param>
/// <param name="ServerId">The id of the game server that the message is for or from.</param>
/// <param name="Body">The game's payload.</param>
public sealed record GameMessage(ushort Id, int Sequence, ushort ServerId, byte[] Body)
{
    private const int ClientHeaderSize = 8, ServerHeaderSize = 24;

    /// <summary>Parses a client frame whose length prefix has been removed.</summary>
    public static GameMessage Read(ReadOnlySpan<byte> frame) => new(
        BinaryPrimitives.ReadUInt16LittleEndian(frame), BinaryPrimitives.ReadInt32LittleEndian(frame[2..]),
        BinaryPrimitives.ReadUInt16LittleEndian(frame[6..]), frame[ClientHeaderSize..].ToArray());

    /// <summary>Serializes the message as a server frame, including the length prefix.</summary>
    public byte[] Write(int serverSequence)
    {
        byte[] frame = new byte[ServerHeaderSize + Body.Length];
        BinaryPrimitives.WriteInt32LittleEndian(frame, frame.Length);
        BinaryPrimitives.WriteUInt16LittleEndian(frame.AsSpan(4), Id);
        BinaryPrimitives.WriteInt32LittleEndian(frame.AsSpan(6), Sequence);
        BinaryPrimitives.WriteInt32LittleEndian(frame.AsSpan(10), serverSequence);
        BinaryPrimitives.WriteInt64LittleEndian(frame.AsSpan(14), DateTimeOffset.UtcNow.ToUnixTimeMilliseconds());
        BinaryPrimitives.WriteUInt16LittleEndian(frame.AsSpan(22), ServerId);
        Body.CopyTo(frame, ServerHeaderSize);
        return frame;
    }
}
