using Engine.Hosting;
using ProtoBuf;
using QUONNetwork;

namespace Client.Tests.Network;

public sealed class StreamTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_calls_that_write_a_record_also_read_it(bool bits)
    {
        MemStream stream = bits ? new BitMemStream(false) : new MemStream(false);
        var written = new Values
        {
            Whole = -70000,
            Plain = 3_000_000_000,
            Short = -2,
            Id = 0xFFFE,
            Byte = 200,
            Yes = true,
            Single = 1.5f,
            Double = -2.25,
            Wide = 0x0102030405060708,
            Text = "狼牙 ok",
            Units = "\U0001F600x",
            Numbers = [1, -2],
            Flags = [true, false, true],
            Raw = [7, 8, 9],
            Made = [4, 5],
        };
        Record(stream, written);
        uint length = stream.Length;
        int end = stream.GetPos();
        stream.Invert();
        Assert.Equal((true, 4), (stream.IsReading, stream.GetPos()));
        var read = new Values { Numbers = new int[2], Flags = new bool[3], Raw = new byte[3] };
        Record(stream, read);
        Assert.Equal(end, stream.GetPos());
        Assert.Equivalent(written, read, strict: true);

        stream.SetInOut(false);
        stream.Clear();
        Record(stream, written);
        Assert.Equal(length, stream.Length);
    }

    [Fact]
    public void Numbers_are_little_endian()
    {
        var stream = new MemStream(false);
        int whole = 0x01020304;
        ulong wide = 0x0A;
        bool yes = true;
        stream.Serial(ref whole);
        stream.Serial(ref wide);
        stream.Serial(ref yes);
        stream.FixMsg();
        Assert.Equal([17, 0, 0, 0, 4, 3, 2, 1, 10, 0, 0, 0, 0, 0, 0, 0, 1], stream.Buffer[..17]);

        var bits = new BitMemStream(false);
        long same = 0x0A;
        bits.Serial(ref same);
        // Overwrite the first payload byte in place; the bytes after it must survive.
        bits.SetPos(4);
        byte first = 9;
        bits.Serial(ref first);
        bits.SetPos(12);
        bits.FixMsg();
        Assert.Equal([12, 0, 0, 0, 9, 0, 0, 0, 10, 0, 0, 0], bits.Buffer[..12]);

        bool read = false;
        new MemStream([2]).Serial(ref read);
        Assert.True(read);
    }

    [Fact]
    public void A_string_longer_than_the_remaining_bytes_throws()
    {
        using var host = new HeadlessHost();
        var stream = new BitMemStream(true);
        stream.LoadBytes([10, 0, 0, 0, 65, 66, 67, 68, 69, 70], 0, 10);
        string text = "";
        Assert.Equal("str out of strm", Assert.Throws<InvalidDataException>(() => stream.Serial(ref text)).Message);
        Assert.Equal("Serial String: strLen 10 totalLen 10 pos 8", Assert.Single(host.Entries).Text);

        stream.SetPos(4);
        Assert.Equal("unicode str outof stream, 10 > 10 - 8", Assert.Throws<InvalidDataException>(() => stream.SerialUnicodeString(ref text)).Message);
    }

    [Fact]
    public void A_bit_stream_needs_room_for_one_more_byte()
    {
        var stream = new BitMemStream(false);
        stream.SerialBuffer(new byte[10235], 0, 10235);
        byte one = 1;
        Assert.Equal(10235u, stream.Length);
        Assert.Throws<IndexOutOfRangeException>(() => stream.Serial(ref one));
        var plain = new MemStream(false);
        plain.SerialBuffer(new byte[10236], 0, 10236);
        Assert.Throws<IndexOutOfRangeException>(() => plain.Serial(ref one));
    }

    [Fact]
    public void Reset_leaves_no_stale_bytes()
    {
        var stream = new BitMemStream(true);
        byte[] large = [.. Enumerable.Repeat((byte)1, 20_000)];
        stream.LoadBytes(large, 0, large.Length);
        stream.Reset();
        stream.LoadBytes([5], 0, 1);
        int value = 0;
        stream.Serial(ref value);
        Assert.Equal((5, 1u), (value, stream.Length));

        stream.Buffer[15_000] = 1;
        stream.Reset();
        Assert.True(stream.Buffer.AsSpan().IndexOfAnyExcept((byte)0) < 0);
    }

    [Fact]
    public void A_serialized_body_takes_the_rest_of_the_stream()
    {
        using var host = new HeadlessHost();
        var stream = new BitMemStream(false);
        ushort id = 7;
        stream.Serial(ref id);
        Assert.True(stream.WirtePB(new Order { Amount = 3, Name = "bread" }));
        Assert.Null(stream.ReadPB<Order>());
        var read = new BitMemStream(true);
        read.LoadBytes(stream.Buffer, 4, (int)stream.Length);
        Assert.False(read.WirtePB(new Order()));
        read.Serial(ref id);
        Assert.Equivalent(new Order { Amount = 3, Name = "bread" }, read.ReadPB<Order>());
        Assert.Equal(0, read.ReadPB<Order>()!.Amount);
        Assert.Empty(host.Entries);

        read.Reset();
        read.LoadBytes([0xFF, 0xFF], 0, 2);
        Assert.Null(read.ReadPB<Order>());
        Assert.Single(host.Entries);
    }

    [Fact]
    public void WriteTo_and_ReadFrom_use_their_length_prefixes()
    {
        var stream = new MemStream(false);
        int value = 5;
        stream.Serial(ref value);
        var network = new MemoryStream();
        stream.WriteTo(network);
        Assert.Equal([8, 0, 0, 0, 5, 0, 0, 0], network.ToArray());

        var read = new MemStream(true);
        read.ReadFrom(new MemoryStream([0, 0, 0, 4, 6, 0, 0, 0]));
        read.Serial(ref value);
        Assert.Equal(6, value);
        Assert.Throws<ArgumentOutOfRangeException>(() => read.ReadFrom(new MemoryStream([0x7F, 0, 0, 0])));
    }

    [Fact]
    public void BitSet_sets_compares_resizes_and_combines_bits()
    {
        var eight = new BitSet(8);
        eight.SetUint(0b101, 1, 3);
        eight.set(8, true);
        eight.SetUint(1, 7, 2);
        Assert.Equal([1, 3], Enumerable.Range(0, 8).Where(eight.Get));
        var sixteen = new BitSet(16);
        sixteen.Set(1);
        sixteen.Set(3);
        sixteen.Set(9);
        Assert.True(eight == sixteen);
        eight.ResizeNoReset(12, true);
        Assert.Equal([1, 3, 8, 9, 10, 11], Enumerable.Range(0, 12).Where(eight.Get));
        Assert.True(eight != sixteen);
        Assert.Same(eight, eight | new BitSet(eight));
        eight.Flip();
        eight &= new BitSet(12);
        Assert.True(eight.AllCleared());
        Assert.False(new BitSet(0).AllSet());
        Assert.True(eight.GetFromUint(4, 2));
        Assert.False(eight.GetFromUint(uint.MaxValue, 32));
    }

    private static void Record(MemStream stream, Values values)
    {
        stream.Serial(ref values.Whole);
        stream.Serial(ref values.Plain);
        stream.Serial(ref values.Short);
        stream.Serial(ref values.Id);
        stream.Serial(ref values.Byte);
        stream.Serial(ref values.Yes);
        stream.SerialBit(ref values.Yes);
        stream.Serial(ref values.Single);
        stream.Serial(ref values.Double);
        stream.Serial(ref values.Wide);
        stream.Serial(ref values.Text);
        stream.SerialUnicodeString(ref values.Units);
        stream.SerialCont(values.Numbers);
        stream.SerialCont(values.Flags);
        uint length = 3;
        stream.SerialBufferWithSize(values.Raw, 0, ref length);
        stream.SerialArray(ref values.Made);
    }

    private sealed class Values
    {
        public int Whole;
        public uint Plain;
        public short Short;
        public ushort Id;
        public byte Byte;
        public bool Yes;
        public float Single;
        public double Double;
        public ulong Wide;
        public string Text = "", Units = "";
        public int[] Numbers = [];
        public bool[] Flags = [];
        public byte[] Raw = [], Made = [];
    }
}

[ProtoContract]
public sealed class Order
{
    [ProtoMember(1)] public int Amount;
    [ProtoMember(2)] public string Name = "";
}
