/*
 * Carries one target selection as a protobuf message: the area and its filters, the ids of the
 * actions for those targets, and the bullet settings. Numbers that aren't stored read as 0, and a
 * missing bullet as null.
 */
using ProtoBuf;

namespace QUON.Config;

/// <summary>Selects targets and lists the actions applied to them.</summary>
[ProtoContract]
public class ConfSkillTargetAction
{
    [ProtoMember(1)] public int id { get; set; }
    [ProtoMember(2)] public int area_type { get; set; }
    /// <summary>
    /// Tag 3 has no property, so area_param1 to area_param3 use 4 to 6.
    /// </summary>
    [ProtoMember(4)] public double area_param1 { get; set; }
    [ProtoMember(5)] public double area_param2 { get; set; }
    [ProtoMember(6)] public double area_param3 { get; set; }
    [ProtoMember(7)] public List<int> area_max_cnt { get; set; } = [];
    [ProtoMember(8)] public int area_camp { get; set; }
    [ProtoMember(9)] public int live_state { get; set; }
    [ProtoMember(10)] public List<int> area_mask { get; set; } = [];
    [ProtoMember(55)] public int logic_check_type { get; set; }
    [ProtoMember(11)] public List<int> actionList { get; set; } = [];
    [ProtoMember(12)] public string? bullet { get; set; }
    [ProtoMember(13)] public int hit_delay_time { get; set; }
    [ProtoMember(14)] public int bullet_type { get; set; }
}
