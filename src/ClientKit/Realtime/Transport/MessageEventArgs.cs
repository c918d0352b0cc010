using System.Text;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>A received message, available as bytes and as text. The UTF-8 conversion between them happens on first access.</summary>
public class MessageEventArgs : EventArgs
{
    private byte[]? rawData;
    private string? data;

    public MessageEventArgs(Opcode opcode, byte[]? rawData)
    {
        Opcode = opcode;
        this.rawData = rawData;
    }

    public MessageEventArgs(Opcode opcode, string? data)
    {
        Opcode = opcode;
        this.data = data;
    }

    public Opcode Opcode { get; }
    public string? Data => data ??= rawData == null ? null : Encoding.UTF8.GetString(rawData);
    public byte[]? RawData => rawData ??= data == null ? null : Encoding.UTF8.GetBytes(data);
    public bool IsBinary => Opcode == Opcode.Binary;
    public bool IsText => Opcode == Opcode.Text;

    public override string ToString() =>
        $"_rawData: {rawData}, _data: {data}, Opcode: {Opcode}, Data: {Data}, RawData: {RawData}, IsBinary: {IsBinary}, IsText: {IsText}";
}

/// <summary>The websocket frame opcodes of RFC 6455.</summary>
public enum Opcode : byte
{
    Text = 1,
    Binary = 2,
    Close = 8,
}
