using GAS.General;

namespace GAS.Runtime;

/// <summary>The serialized form of an ongoing task.</summary>
[Stored]
public class OngoingTaskData : AbilityTaskData
{
    public OngoingTaskData() => TaskData.Type = typeof(DefaultOngoingAbilityTask).FullName!;

    public static Type[] OngoingTaskSonTypes => SubclassCache<OngoingTaskData, OngoingAbilityTask>.All;

    /// <summary>For authoring tools: the full names of all ongoing task classes.</summary>
    public static List<string> OngoingTaskSonTypeChoices => [.. OngoingTaskSonTypes.Select(type => type.FullName!)];

    public OngoingAbilityTask? CreateTask(AbilitySpec abilitySpec) => Create(abilitySpec) as OngoingAbilityTask;

    public override AbilityTaskBase? Load() => TaskData.Deserialize<OngoingAbilityTask>(OngoingTaskSonTypes, typeof(DefaultOngoingAbilityTask).FullName!);
}
