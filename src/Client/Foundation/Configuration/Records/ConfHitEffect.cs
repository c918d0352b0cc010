using ProtoBuf;

namespace QUON.Config;

/// <summary>The visual effects and sound of a hit.</summary>
[ProtoContract]
public class ConfHitEffect
{
    [ProtoMember(1)] public int id { get; set; }
    [ProtoMember(2)] public int effect_id { get; set; }
    [ProtoMember(3)] public string? audio_name { get; set; }
    [ProtoMember(4)] public List<string> special_effect { get; set; } = [];
}
