namespace QUON.NewPool;

/// <summary>The settings and hooks common to all pools of a <see cref="PoolGroup"/>.</summary>
public abstract class AbstractObjectPool
{
    /// <summary>The group that owns the pool.</summary>
    public PoolGroup? poolGroup;
    /// <summary>Caps the number of instances at <see cref="limitAmount"/>.</summary>
    public bool limitInstances;
    public int limitAmount = 100;
    /// <summary>At the limit, reuses the instance that has been spawned longest instead of returning null.</summary>
    public bool limitFIFO;
    /// <summary>Destroys idle instances while the total exceeds <see cref="holdNum"/>.</summary>
    public bool autoDestroy = true;
    public int holdNum = 5;
    /// <summary>The delay in seconds before idle instances are destroyed.</summary>
    public int autoDestorySpan = 2;
    public int destoryNumPerFrame = 5;
    /// <summary>Logs every spawn, despawn and cull.</summary>
    public bool logMessages;

    /// <summary>The pool's name in the log.</summary>
    public string name { get; set; } = "";

    /// <summary>Initialises the pool; called by the group's CreatePool.</summary>
    public virtual void inspectorInstanceConstructor() { }

    /// <summary>Destroys the pool with all its instances.</summary>
    public virtual void SelfDestruct() { }

    /// <summary>Called every frame by the group.</summary>
    public virtual void OnUpdate() { }
}
