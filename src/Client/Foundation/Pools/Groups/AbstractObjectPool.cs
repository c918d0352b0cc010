namespace QUON.NewPool;

/// <summary>What can be set for every pool.</summary>
public abstract class AbstractObjectPool
{
    /// <summary>The group that took the pool in.</summary>
    public PoolGroup? poolGroup;
    /// <summary>Whether no more than <see cref="limitAmount"/> instances may exist.</summary>
    public bool limitInstances;
    public int limitAmount = 100;
    /// <summary>At the limit the instance that is out longest is taken back and handed out again.</summary>
    public bool limitFIFO;
    /// <summary>Whether idle instances are destroyed while there are more than <see cref="holdNum"/> in all.</summary>
    public bool autoDestroy = true;
    public int holdNum = 5;
    /// <summary>The seconds before that begins.</summary>
    public int autoDestorySpan = 2;
    public int destoryNumPerFrame = 5;
    /// <summary>Whether the log tells what the pool does.</summary>
    public bool logMessages;

    /// <summary>The pool's name in the log.</summary>
    public string name { get; set; } = "";

    /// <summary>Prepares the pool when a group is offered it.</summary>
    public virtual void inspectorInstanceConstructor() { }

    /// <summary>Destroys the pool with all its instances.</summary>
    public virtual void SelfDestruct() { }

    /// <summary>Once in every frame.</summary>
    public virtual void OnUpdate() { }
}
