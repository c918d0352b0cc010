/*
 * Carries one gear entry as a protobuf message; tags 1 to 10 tie its properties to the stored
 * fields.
 */
using ProtoBuf;

namespace QUON.Config;

/// <summary>A piece of gear that a mob carries.</summary>
[ProtoContract]
public class ConfXgameMobGear
{
    [ProtoMember(1)] public int id { get; set; }
    [ProtoMember(2)] public int gearType { get; set; }
    [ProtoMember(3)] public string? model { get; set; }
    /// <summary>
    /// Unlike the single scale of ConfBattleUnit, this is a list; it is empty when nothing is
    /// stored, so check Count before indexing.
    /// </summary>
    [ProtoMember(4)] public List<double> scale { get; set; } = [];
    [ProtoMember(5)] public List<double> angle { get; set; } = [];
    [ProtoMember(6)] public double speed { get; set; }
    [ProtoMember(7)] public int dir { get; set; }
    [ProtoMember(8)] public List<double> para1 { get; set; } = [];
    [ProtoMember(9)] public List<double> para2 { get; set; } = [];
    [ProtoMember(10)] public List<double> para3 { get; set; } = [];
}
