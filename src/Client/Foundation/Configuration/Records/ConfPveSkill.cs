/*
 * Carries one skill's stored settings as a protobuf message, matched to the data by tag number.
 * Declaration order is free: skill_name has tag 53 but stands between tags 1 and 2.
 */
using ProtoBuf;

namespace QUON.Config;

/// <summary>A skill's cost, targeting and presentation.</summary>
[ProtoContract]
public class ConfPveSkill
{
    [ProtoMember(1)] public int id { get; set; }
    [ProtoMember(53)] public string? skill_name { get; set; }
    [ProtoMember(2)] public string? skill_desc { get; set; }
    [ProtoMember(3)] public List<string> skill_upgradedesc { get; set; } = [];
    [ProtoMember(54)] public string? icon { get; set; }
    [ProtoMember(55)] public int start_cd { get; set; }
    [ProtoMember(56)] public int ap_cost { get; set; }
    [ProtoMember(57)] public bool need_use { get; set; }
    /// <summary>
    /// Tag 4 isn't mapped here, nor are 8, 11 and 15; the serializer skips stored fields with such
    /// numbers, so check existing data before giving one to a new property.
    /// </summary>
    [ProtoMember(5)] public int skill_type { get; set; }
    [ProtoMember(6)] public int passive_skill { get; set; }
    [ProtoMember(7)] public int cd_time { get; set; }
    [ProtoMember(9)] public int total_time { get; set; }
    [ProtoMember(10)] public int main_target_type { get; set; }
    [ProtoMember(12)] public double skill_range { get; set; }
    [ProtoMember(13)] public bool start_dir_target { get; set; }
    [ProtoMember(14)] public bool dir_target { get; set; }
    /// <summary>
    /// These are strings, while ConfSkillBuff.target_actions holds integers.
    /// </summary>
    [ProtoMember(16)] public List<string> target_actions { get; set; } = [];
    [ProtoMember(58)] public string? timeline { get; set; }
    [ProtoMember(17)] public List<string> animations { get; set; } = [];
    [ProtoMember(18)] public List<string> effects { get; set; } = [];
    [ProtoMember(19)] public List<string> audios { get; set; } = [];
    [ProtoMember(20)] public List<string> spe_effects { get; set; } = [];
}
