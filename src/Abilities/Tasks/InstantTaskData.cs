using GAS.General;

namespace GAS.Runtime;

/// <summary>The serialized form of an instant task.</summary>
[Stored]
public class InstantTaskData : AbilityTaskData
{
    public InstantTaskData() => TaskData.Type = typeof(DefaultInstantAbilityTask).FullName!;

    public static Type[] InstantTaskSonTypes => SubclassCache<InstantTaskData, InstantAbilityTask>.All;

    /// <summary>For authoring tools: the full names of all instant task classes.</summary>
    public static List<string> InstantTaskSonTypeChoices => [.. InstantTaskSonTypes.Select(type => type.FullName!)];

    public InstantAbilityTask? CreateTask(AbilitySpec abilitySpec) => Create(abilitySpec) as InstantAbilityTask;

    public override AbilityTaskBase? Load() => TaskData.Deserialize<InstantAbilityTask>(InstantTaskSonTypes, typeof(DefaultInstantAbilityTask).FullName!);
}
