/*
 * Carries one skill action as a protobuf message: its type, six numeric parameter lists, and the
 * ids to follow on success or failure. Properties without stored data keep their empty list or 0.
 */
using ProtoBuf;

namespace QUON.Config;

/// <summary>One action of a skill, and what follows when it succeeds or fails.</summary>
[ProtoContract]
public class ConfSkillAction
{
    [ProtoMember(1)] public int id { get; set; }
    [ProtoMember(2)] public int action_type { get; set; }
    [ProtoMember(3)] public List<double> param1 { get; set; } = [];
    [ProtoMember(4)] public List<double> param2 { get; set; } = [];
    [ProtoMember(5)] public List<double> param3 { get; set; } = [];
    [ProtoMember(6)] public List<double> param4 { get; set; } = [];
    [ProtoMember(7)] public List<double> param5 { get; set; } = [];
    /// <summary>
    /// The tags of param1 to param5 run from 3 to 7, but this one is 26, since 8 belongs to
    /// effect_mask.
    /// </summary>
    [ProtoMember(26)] public List<double> param6 { get; set; } = [];
    [ProtoMember(27)] public List<int> success_target_action_id { get; set; } = [];
    [ProtoMember(28)] public int success_show_id { get; set; }
    [ProtoMember(29)] public List<int> fail_target_action_id { get; set; } = [];
    [ProtoMember(30)] public int fail_show_id { get; set; }
    [ProtoMember(8)] public List<int> effect_mask { get; set; } = [];
    [ProtoMember(10)] public int hit_effect_id { get; set; }
}
