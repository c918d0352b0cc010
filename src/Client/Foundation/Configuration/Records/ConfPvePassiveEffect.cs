using ProtoBuf;

namespace QUON.Config;

/// <summary>A passive effect, defined by the buffs it applies.</summary>
[ProtoContract]
public class ConfPvePassiveEffect
{
    [ProtoMember(1)] public int id { get; set; }
    [ProtoMember(2)] public List<int> buff_id { get; set; } = [];
}
