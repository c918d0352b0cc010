using ProtoBuf.Meta;
using QUON.Config;

namespace Client.Tests.Foundation.Configuration;

/// <summary>The wire format of the configuration records. The field numbers are irregular, so each one is checked.</summary>
public sealed class RecordTests
{
    [Theory]
    [InlineData(typeof(ConfBattleUnit), """
        int32 id = 1; int32 unit_type = 2; int32 camp = 3; repeated string menuName = 4; repeated string menuOffset = 5; repeated double menuScale = 6;
        string name = 7; string des = 8; string icon = 9; int32 quality = 10; string model_key = 11; double scale = 12; int32 talent = 13;
        int32 baseAttack = 14; int32 baseDefense = 15; int32 baseHP = 16; double baseMoveSpeed = 17; double baseAttackSpeed = 18; int32 copy = 19;
        int32 baseKilled = 20; int32 isMainTower = 21; int32 baseCritical = 22; int32 baseCritHurtRate = 23; repeated string bullet_skill_ids = 24;
        int32 baseSP = 25; string colliderParams = 26; double atkRadius = 27; double moveMass = 28; double atkMass = 29; double friction = 30;
        double warningRange = 31; double checkRange = 32; repeated string scaleChange = 33; int32 thrust = 34; repeated string baseParam = 58
        """)]
    [InlineData(typeof(ConfHitEffect), """
        int32 id = 1; int32 effect_id = 2; string audio_name = 3; repeated string special_effect = 4
        """)]
    [InlineData(typeof(ConfPvePassiveEffect), """
        int32 id = 1; repeated int32 buff_id = 2
        """)]
    [InlineData(typeof(ConfPveSkill), """
        int32 id = 1; string skill_desc = 2; repeated string skill_upgradedesc = 3; int32 skill_type = 5; int32 passive_skill = 6; int32 cd_time = 7;
        int32 total_time = 9; int32 main_target_type = 10; double skill_range = 12; bool start_dir_target = 13; bool dir_target = 14;
        repeated string target_actions = 16; repeated string animations = 17; repeated string effects = 18; repeated string audios = 19;
        repeated string spe_effects = 20; string skill_name = 53; string icon = 54; int32 start_cd = 55; int32 ap_cost = 56; bool need_use = 57;
        string timeline = 58
        """)]
    [InlineData(typeof(ConfSkillAction), """
        int32 id = 1; int32 action_type = 2; repeated double param1 = 3; repeated double param2 = 4; repeated double param3 = 5; repeated double param4 = 6;
        repeated double param5 = 7; repeated int32 effect_mask = 8; int32 hit_effect_id = 10; repeated double param6 = 26;
        repeated int32 success_target_action_id = 27; int32 success_show_id = 28; repeated int32 fail_target_action_id = 29; int32 fail_show_id = 30
        """)]
    [InlineData(typeof(ConfSkillBuff), """
        int32 id = 1; string icon = 2; int32 buff_type = 3; repeated double param1 = 4; repeated double param2 = 5; repeated double param3 = 6;
        int32 buff_effect_type = 7; int32 group = 8; int32 group_weight = 9; int32 overlap_type = 10; int32 max_cnt = 11; int32 effect_id = 12;
        repeated int32 attach_immune_tags = 13; int32 attach_tag = 14; repeated string attr_list = 15; int32 start_dot_time = 16; int32 dot_delta = 17;
        repeated int32 target_actions = 18; int32 show_id = 19; int32 cd_time = 20; int32 trigger_type = 21; int32 probability = 22;
        repeated int32 trigger_target_actions = 23; int32 trigger_show_id = 24; bool bull_cnt_add_attr_list = 80; repeated int32 end_target_actions = 81;
        int32 end_show_id = 82
        """)]
    [InlineData(typeof(ConfSkillTargetAction), """
        int32 id = 1; int32 area_type = 2; double area_param1 = 4; double area_param2 = 5; double area_param3 = 6; repeated int32 area_max_cnt = 7;
        int32 area_camp = 8; int32 live_state = 9; repeated int32 area_mask = 10; repeated int32 actionList = 11; string bullet = 12;
        int32 hit_delay_time = 13; int32 bullet_type = 14; int32 logic_check_type = 55
        """)]
    [InlineData(typeof(ConfXgameMobGear), """
        int32 id = 1; int32 gearType = 2; string model = 3; repeated double scale = 4; repeated double angle = 5; double speed = 6; int32 dir = 7;
        repeated double para1 = 8; repeated double para2 = 9; repeated double para3 = 10
        """)]
    public void Records_have_the_expected_field_numbers_and_types(Type record, string fields)
    {
        string[] schema = RuntimeTypeModel.Default.GetSchema(record, ProtoSyntax.Proto3).Split('\n', StringSplitOptions.TrimEntries);
        IEnumerable<string> actual = schema
            .SkipWhile(line => !line.StartsWith("message")).Skip(1).TakeWhile(line => line != "}")
            .Select(line => line.Replace(" [packed = false]", "").TrimEnd(';'));
        Assert.Equal(fields.ReplaceLineEndings(" ").Split("; "), actual);
    }

    [Fact]
    public void Absent_fields_keep_their_defaults_and_repeated_fields_accumulate()
    {
        var unit = RuntimeTypeModel.Default.Deserialize<ConfBattleUnit>(new ReadOnlyMemory<byte>([0xD2, 3, 1, (byte)'a', 0xD2, 3, 1, (byte)'b']));
        Assert.Equal(["a", "b"], unit.baseParam);
        Assert.Equal((0, null, 0), (unit.id, unit.name, unit.menuScale.Count));

        var packed = RuntimeTypeModel.Default.Deserialize<ConfPvePassiveEffect>(new ReadOnlyMemory<byte>([0x12, 2, 5, 6, 0x10, 7]));
        Assert.Equal([5, 6, 7], packed.buff_id);
    }
}
