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
