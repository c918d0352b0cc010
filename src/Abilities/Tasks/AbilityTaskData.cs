using GAS.General;

namespace GAS.Runtime;

/// <summary>The serialized form of a task.</summary>
public abstract class AbilityTaskData
{
    public JsonData TaskData = new();

    /// <summary>Creates the task and initialises it for the spec. Returns null if the task's class isn't found.</summary>
    public virtual AbilityTaskBase? Create(AbilitySpec abilitySpec)
    {
        AbilityTaskBase? task = Load();
        task?.Init(abilitySpec);
        return task;
    }

    public void Save(AbilityTaskBase task) => TaskData = JsonData.Of(task);

    /// <summary>Creates the task without initialising it. Returns null if its class isn't found.</summary>
    public abstract AbilityTaskBase? Load();
}
