using GAS.General;

namespace GAS.Runtime;

/// <summary>An instant task as content holds it.</summary>
[Stored]
public class InstantTaskData : AbilityTaskData
{
    public InstantTaskData() => TaskData.Type = typeof(DefaultInstantAbilityTask).FullName!;

    public static Type[] InstantTaskSonTypes => SonTypes<InstantTaskData, InstantAbilityTask>.All;

    /// <summary>For tools: their names.</summary>
    public static List<string> InstantTaskSonTypeChoices => [.. InstantTaskSonTypes.Select(type => type.FullName!)];

    public InstantAbilityTask? CreateTask(AbilitySpec abilitySpec) => Create(abilitySpec) as InstantAbilityTask;

    public override AbilityTaskBase? Load() => TaskData.Make<InstantAbilityTask>(InstantTaskSonTypes, typeof(DefaultInstantAbilityTask).FullName!);
}
