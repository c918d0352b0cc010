/*
 * Carries one buff as a protobuf message, including three pairs of action ids and a show id: a
 * plain one, one for the end and one for the trigger. A tag must be unique within the class and
 * keep its number and type, or stored buffs are no longer read correctly.
 */
using ProtoBuf;

namespace QUON.Config;

/// <summary>A buff's attribute changes, stacking rules and triggers.</summary>
[ProtoContract]
public class ConfSkillBuff
{
    [ProtoMember(1)] public int id { get; set; }
    [ProtoMember(2)] public string? icon { get; set; }
    [ProtoMember(3)] public int buff_type { get; set; }
    /// <summary>
    /// Deserializing appends to the list that is already there, so a default entry put in the
    /// initializer would precede the stored ones.
    /// </summary>
    [ProtoMember(4)] public List<double> param1 { get; set; } = [];
    [ProtoMember(5)] public List<double> param2 { get; set; } = [];
    [ProtoMember(6)] public List<double> param3 { get; set; } = [];
    [ProtoMember(7)] public int buff_effect_type { get; set; }
    [ProtoMember(8)] public int group { get; set; }
    [ProtoMember(9)] public int group_weight { get; set; }
    [ProtoMember(10)] public int overlap_type { get; set; }
    [ProtoMember(11)] public int max_cnt { get; set; }
    [ProtoMember(12)] public int effect_id { get; set; }
    [ProtoMember(13)] public List<int> attach_immune_tags { get; set; } = [];
    [ProtoMember(14)] public int attach_tag { get; set; }
    [ProtoMember(80)] public bool bull_cnt_add_attr_list { get; set; }
    [ProtoMember(15)] public List<string> attr_list { get; set; } = [];
    [ProtoMember(16)] public int start_dot_time { get; set; }
    [ProtoMember(17)] public int dot_delta { get; set; }
    [ProtoMember(18)] public List<int> target_actions { get; set; } = [];
    [ProtoMember(19)] public int show_id { get; set; }
    /// <summary>
    /// The end pair has tags 81 and 82, while the trigger pair has 23 and 24.
    /// </summary>
    [ProtoMember(81)] public List<int> end_target_actions { get; set; } = [];
    [ProtoMember(82)] public int end_show_id { get; set; }
    [ProtoMember(20)] public int cd_time { get; set; }
    [ProtoMember(21)] public int trigger_type { get; set; }
    [ProtoMember(22)] public int probability { get; set; }
    [ProtoMember(23)] public List<int> trigger_target_actions { get; set; } = [];
    [ProtoMember(24)] public int trigger_show_id { get; set; }
}
