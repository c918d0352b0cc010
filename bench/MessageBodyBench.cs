/*
 * Compares two ways to decode the same bytes, which Start encodes once and hands to both: directly
 * from the array, and through a BitMemStream that was loaded with them.
 */
using BenchmarkDotNet.Attributes;
using ProtoBuf;
using QUONNetwork;

namespace Bench;

/// <summary>Deserializes a 200-byte protobuf body directly from a span and through a message's stream.</summary>
[MemoryDiagnoser]
public class MessageBodyBench
{
    private readonly BitMemStream stream = new(true);
    private byte[] bytes = [];

    [GlobalSetup]
    public void Start()
    {
        var encoded = new MemoryStream();
        // Encodes to 2 + 102 + 92 = 196 bytes, tags and lengths included.
        Serializer.Serialize(encoded, new Report { Place = 7, Name = new string('a', 100), Text = new string('b', 90) });
        bytes = encoded.ToArray();
        stream.LoadBytes(bytes, 0, bytes.Length);
    }

    [Benchmark(Baseline = true)]
    public Report FromSpan() => Serializer.Deserialize<Report>(bytes.AsSpan());

    [Benchmark]
    public Report? FromStream()
    {
        // The bytes are loaded only once, in Start, so each read relies on Clear to begin at the
        // front again.
        stream.Clear();
        return stream.ReadPB<Report>();
    }

    [ProtoContract]
    public sealed class Report
    {
        [ProtoMember(1)] public int Place;
        [ProtoMember(2)] public string Name = "";
        [ProtoMember(3)] public string Text = "";
    }
}
