/*
 * Holds one unit's stored values as a protobuf message, filled by GroupMetaInfo.DoDeserialize when
 * such a record is read. Tag numbers, not property names, tie stored fields to properties, so a
 * number must stay with its property. Files refer to record types by name, so renaming the class
 * or its namespace breaks that match. GroupDatabase also uses this type's assembly as the game
 * assembly when the Config.GameAssembly setting has no text.
 */
using ProtoBuf;

namespace QUON.Config;

/// <summary>A battle unit's appearance, combat stats and movement.</summary>
[ProtoContract]
public class ConfBattleUnit
{
    [ProtoMember(1)] public int id { get; set; }
    [ProtoMember(2)] public int unit_type { get; set; }
    [ProtoMember(3)] public int camp { get; set; }
    /// <summary>
    /// Lists start empty, so a record without this field gives an empty list, not null.
    /// </summary>
    [ProtoMember(4)] public List<string> menuName { get; set; } = [];
    [ProtoMember(5)] public List<string> menuOffset { get; set; } = [];
    [ProtoMember(6)] public List<double> menuScale { get; set; } = [];
    [ProtoMember(7)] public string? name { get; set; }
    [ProtoMember(8)] public string? des { get; set; }
    [ProtoMember(9)] public string? icon { get; set; }
    [ProtoMember(10)] public int quality { get; set; }
    [ProtoMember(11)] public string? model_key { get; set; }
    /// <summary>
    /// A record that omits tag 12 leaves this at 0, not 1.
    /// </summary>
    [ProtoMember(12)] public double scale { get; set; }
    [ProtoMember(13)] public int talent { get; set; }
    [ProtoMember(14)] public int baseAttack { get; set; }
    [ProtoMember(15)] public int baseDefense { get; set; }
    [ProtoMember(16)] public int baseHP { get; set; }
    [ProtoMember(17)] public double baseMoveSpeed { get; set; }
    [ProtoMember(18)] public double baseAttackSpeed { get; set; }
    [ProtoMember(19)] public int copy { get; set; }
    [ProtoMember(20)] public int baseKilled { get; set; }
    [ProtoMember(21)] public int isMainTower { get; set; }
    [ProtoMember(22)] public int baseCritical { get; set; }
    [ProtoMember(23)] public int baseCritHurtRate { get; set; }
    [ProtoMember(24)] public List<string> bullet_skill_ids { get; set; } = [];
    [ProtoMember(25)] public int baseSP { get; set; }
    [ProtoMember(26)] public string? colliderParams { get; set; }
    [ProtoMember(27)] public double atkRadius { get; set; }
    [ProtoMember(28)] public double moveMass { get; set; }
    [ProtoMember(29)] public double atkMass { get; set; }
    [ProtoMember(30)] public double friction { get; set; }
    [ProtoMember(31)] public double warningRange { get; set; }
    [ProtoMember(32)] public double checkRange { get; set; }
    [ProtoMember(33)] public List<string> scaleChange { get; set; } = [];
    [ProtoMember(34)] public int thrust { get; set; }
    /// <summary>
    /// Tags jump from 34 to 58; the gap has no effect on reading.
    /// </summary>
    [ProtoMember(58)] public List<string> baseParam { get; set; } = [];
}
