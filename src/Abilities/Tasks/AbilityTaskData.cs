using GAS.General;

namespace GAS.Runtime;

/// <summary>A task as content holds it.</summary>
public abstract class AbilityTaskData
{
    public JsonData TaskData = new();

    /// <summary>A new task for this spec; null when its class is missing.</summary>
    public virtual AbilityTaskBase? Create(AbilitySpec abilitySpec)
    {
        AbilityTaskBase? task = Load();
        task?.Init(abilitySpec);
        return task;
    }

    public void Save(AbilityTaskBase task) => TaskData = JsonData.Of(task);

    /// <summary>A new task without a spec.</summary>
    public abstract AbilityTaskBase? Load();
}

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

/// <summary>An ongoing task as content holds it.</summary>
[Stored]
public class OngoingTaskData : AbilityTaskData
{
    public OngoingTaskData() => TaskData.Type = typeof(DefaultOngoingAbilityTask).FullName!;

    public static Type[] OngoingTaskSonTypes => SonTypes<OngoingTaskData, OngoingAbilityTask>.All;

    /// <summary>For tools: their names.</summary>
    public static List<string> OngoingTaskSonTypeChoices => [.. OngoingTaskSonTypes.Select(type => type.FullName!)];

    public OngoingAbilityTask? CreateTask(AbilitySpec abilitySpec) => Create(abilitySpec) as OngoingAbilityTask;

    public override AbilityTaskBase? Load() => TaskData.Make<OngoingAbilityTask>(OngoingTaskSonTypes, typeof(DefaultOngoingAbilityTask).FullName!);
}
