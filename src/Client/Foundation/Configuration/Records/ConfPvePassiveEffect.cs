using ProtoBuf;

namespace QUON.Config;

/// <summary>An effect that always lasts, by its buffs.</summary>
[ProtoContract]
public class ConfPvePassiveEffect
{
    [ProtoMember(1)] public int id { get; set; }
    [ProtoMember(2)] public List<int> buff_id { get; set; } = [];
}
