/*
 * Pins down how the protobuf messages are encoded, how unknown fields are kept and how
 * SessionManager.Any2Object decides whether a packed message fits. The first and last tests go
 * through tables of cases, the first with its expected bytes written as hex.
 */
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;
using Plugins.ORVKStageWebSocketSDK;
using Tidewell;

namespace ClientKit.Tests.Realtime;

public sealed class SchemaTests
{
    private const string Guid = "0f8fad5b-d9cb-469f-a165-70867728950e";

    /// <summary>Other programs read these bytes, so the encoding must not change.</summary>
    [Fact]
    public void Messages_keep_their_wire_format()
    {
        // The -1 in Type is sign-extended to ten bytes, while the -1 in Status takes the single
        // byte 01. In PvUserInfo the alliance id comes first, since fields are written by number:
        // 0a is field 1 and 8201 is field 16.
        var table = new (IMessage Message, string Hex)[]
        {
            (new PvData(), ""),
            (new PvData { RequestId = Guid, Module = "net", Type = -1 },
                "0a24" + Convert.ToHexStringLower(System.Text.Encoding.ASCII.GetBytes(Guid)) + "12036e6574" + "18ffffffffffffffffff01"),
            (new PvMessage { Status = -1 }, "5801"),
            (new PvPresence { MaxIds = { 1, 2, 3 } }, "1a03010203"),
            (new PvUserInfo { AppId = "a", AllianceId = "b" }, "0a0162" + "82010161"),
            (new PvChannel { LastVisibleMessage = { new PvMessage(), new PvMessage() }, Permissions = new GroupPermissions { KickStatus = 2 } },
                "4a004a00" + "a201021802"),
        };
        Assert.All(table, row => Assert.Equal(row.Hex, Convert.ToHexStringLower(row.Message.ToByteArray())));
        // MaxIds is written packed, but separate entries, each with the tag 0x18, must be readable
        // too.
        Assert.Equal([1, 2, 3], PvPresence.Parser.ParseFrom([0x18, 1, 0x18, 2, 0x18, 3]).MaxIds);
        Assert.Equal("net.proto", NetReflection.Descriptor.Name);
        Assert.Equal(12, ChatReflection.Descriptor.MessageTypes.Count);
    }

    [Fact]
    public void Unknown_fields_survive_a_round_trip()
    {
        // 0x78 is the tag of field 15 as a varint, which PvData does not know, and 42 is its
        // value.
        byte[] later = [.. new PvData { Module = "chat" }.ToByteArray(), 0x78, 42];
        PvData copy = PvData.Parser.ParseFrom(later).Clone();
        Assert.Equal(later, copy.ToByteArray());
        Assert.NotEqual(new PvData { Module = "chat" }, copy);
    }

    [Fact]
    public void Unpacking_matches_the_type_name_after_the_last_slash()
    {
        ByteString mail = new PvMailJson { Data = "{}" }.ToByteString();
        var table = new (string Url, bool Fits)[]
        {
            ("/Tidewell.PvMailJson", true), ("a/b/Tidewell.PvMailJson", true), ("/Tidewell.PvCommandInfo", false), ("Tidewell.PvMailJson", false),
        };
        Assert.All(table, row =>
        {
            var result = new PvMailJson();
            Assert.Equal(row.Fits, SessionManager.Any2Object(new Any { TypeUrl = row.Url, Value = mail }, ref result));
            Assert.Equal(row.Fits ? "{}" : "", result.Data);
        });
        var untouched = new PvMailJson();
        // The data announces nine bytes and then ends, so parsing fails, which must be reported as
        // false and not as an exception.
        Assert.False(SessionManager.Any2Object(new Any { TypeUrl = "/Tidewell.PvMailJson", Value = ByteString.CopyFrom(0x0a, 9) }, ref untouched));
    }
}
