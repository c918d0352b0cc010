using Engine.Animation;
using Engine.Audio;
using GAS.Runtime;
using QUON.Config;

namespace Outpost;

/// <summary>Turns rows of the skill table into timeline abilities.</summary>
internal static class Skills
{
    private const string Stunned = "State.Debuff.Stunned";

    // A cast leans the caster forward by the length of the lunge.
    private const float ChestHeight = 1.15f, Lunge = 0.3f;

    /// <summary>The ability for a row: its cost, its cooldown, its effects, and the cues that show it.</summary>
    /// <param name="clips">The clips of the owner's animator.</param>
    public static TimelineAbility Make(ConfPveSkill row, IReadOnlyList<MotionClip> clips)
    {
        var asset = DataObject.Create<TimelineAbilityAsset>();
        asset.UniqueName = row.skill_name!;
        asset.FrameCount = row.total_time;
        asset.ActivationBlockedTags = [new(Stunned), Fighter.Beaten];
        asset.CooldownTime = row.cd_time / 1000f;
        asset.Cooldown = Effect(row.skill_name + " rests", EffectsDurationPolicy.Duration);
        asset.Cooldown.GrantedTags = [new("Cooldown." + row.skill_name)];
        asset.Cost = Effect(row.skill_name + " costs", EffectsDurationPolicy.Instant);
        asset.Cost.Modifiers = [new("AS_Fight.MP", row.ap_cost, GEOperation.Minus, null)];

        var mark = new ReleaseGameplayEffectMarkEvent
        {
            startFrame = HitFrame(row),
            gameplayEffectAssets = [.. row.effects.Select(name => Library.Data<GameplayEffectAsset>("effects/" + name)!)],
        };
        mark.SaveTargetCatcher(TargetsSelf(row) ? new CatchSelf() : new CatchTarget());
        asset.ReleaseGameplayEffect.Add(new() { markEvents = [mark] });
        AddCues(asset, row, clips);
        return new TimelineAbility(asset);
    }

    private static int HitFrame(ConfPveSkill row) => row.total_time / 2;

    private static bool TargetsSelf(ConfPveSkill row) => row.main_target_type == 0;

    private static void AddCues(TimelineAbilityAsset asset, ConfPveSkill row, IReadOnlyList<MotionClip> clips)
    {
        foreach (MotionClip clip in clips.Where(clip => row.animations.Contains(clip.Name)))
            asset.AnimationTracks.Add(new() { clipEvents = [new() { durationFrame = row.total_time, animationClip = clip }] });
        foreach (string name in row.audios)
        {
            var sound = DataObject.Create<CuePlaySound>();
            sound.soundEffect = Library.Sound<SoundClip>(name);
            // An emitter of its own, so that skills that overlap don't cut each other off.
            sound.isAttachToOwner = false;
            var fromTheHit = new DurationalCueClipEvent { startFrame = HitFrame(row), durationFrame = row.total_time - HitFrame(row), cue = sound };
            asset.DurationalCues.Add(new() { clipEvents = [fromTheHit] });
        }

        foreach (string name in row.spe_effects)
        {
            var burst = new FxClipEvent
            {
                startFrame = HitFrame(row),
                durationFrame = 1,
                fxTemplate = Library.Effect(name),
                offset = new(0, ChestHeight, TargetsSelf(row) ? Lunge : Fighter.Distance),
                scale = Vector3.One,
                activeWhenAdded = true,
            };
            asset.FxTracks.Add(new() { clipEvents = [burst] });
        }
    }

    private static GameplayEffectAsset Effect(string name, EffectsDurationPolicy policy)
    {
        var effect = DataObject.Create<GameplayEffectAsset>();
        effect.Name = name;
        effect.DurationPolicy = policy;
        return effect;
    }
}
