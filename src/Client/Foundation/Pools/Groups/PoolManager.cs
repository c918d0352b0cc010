using Engine.Application;

namespace QUON.NewPool;

/// <summary>Holds the pool groups by name and updates them.</summary>
public class PoolManager : StageBehaviourSingle<PoolManager>
{
    private const string CommonGroupName = "CommonPoolGroup";

    private readonly Dictionary<string, PoolGroup> groups = [];
    // In order of registration. Updating one may add and remove others.
    private readonly List<PoolGroup> updated = [];

    public int Count => groups.Count;

    /// <summary>The shared default group, created on first use.</summary>
    public PoolGroup common => groups.TryGetValue(CommonGroupName, out PoolGroup? group) ? group : Create(CommonGroupName);

    public PoolGroup this[string key]
    {
        get => groups.TryGetValue(key, out PoolGroup? group)
            ? group
            : throw new KeyNotFoundException($"A PoolGroup with the name '{key}' not found. \nPools={this}");
        set => throw new NotImplementedException(
            "Cannot set PoolManager.Group[key] directly. SpawnPools add themselves to PoolManager.Pools when created, "
            + "so there is no need to set them explicitly. "
            + "Create pools using PoolManager.Pools.Create() or add a SpawnPool component to a SceneObject.");
    }

    /// <summary>Creates a group. When the name is taken, logs an error and returns a group that is never updated.</summary>
    public PoolGroup Create(string groupName)
    {
        var group = new PoolGroup(groupName);
        group.OnStart();
        return group;
    }

    /// <summary>Destroys the group of that name with its pools.</summary>
    public bool RemoveGroup(string groupName)
    {
        if (groups.TryGetValue(groupName, out PoolGroup? group))
        {
            group.OnDestruct();
            return true;
        }

        Log.Error($"PoolManager: Unable to destroy '{groupName}'. Not in PoolManager");
        return false;
    }

    public bool ContainsKey(string groupName) => groups.ContainsKey(groupName);

    public bool TryGetValue(string groupName, [NotNullWhen(true)] out PoolGroup? poolGroup) => groups.TryGetValue(groupName, out poolGroup);

    /// <summary>Always throws: remove groups individually with <see cref="RemoveGroup"/>.</summary>
    public override void Clear() => throw new InvalidOperationException("Pool Manager Should Clear All Objects");

    public override string ToString() => $"[{string.Join(", ", groups.Keys)}]";

    internal void Add(PoolGroup group)
    {
        if (groups.TryAdd(group.groupName, group))
            updated.Add(group);
        else
            Log.Error($"PoolManager.Add(PoolGroup group), 已经存在groupName={group.groupName}的PoolGroup");
    }

    internal bool Remove(PoolGroup group)
    {
        if (groups.Remove(group.groupName, out PoolGroup? registered))
        {
            updated.Remove(registered);
            return true;
        }

        Log.Error($"PoolManager: Unable to remove '{group.groupName}'. GroupPool not in PoolManager");
        return false;
    }

    protected override void OnUpdate(float deltaTime)
    {
        base.OnUpdate(deltaTime);
        for (int i = 0; i < updated.Count; i++)
            updated[i].OnUpdate();
    }
}
